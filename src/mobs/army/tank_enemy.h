#pragma once

#include "mobs/army/enemy_machine.h"
#include "mobs/monsters/monster_navigator.h"

/// Drives as a toy on two tracks does: only ahead and back, turning where it stands. It climbs a
/// block, and draws back from what it can't get past.
class TankNavigator : public MonsterNavigator {
 public:
  DESCRIBE(TankNavigator, MonsterNavigator)

  /// Something holds it up.
  bool IsStuck() const { return reverseSecondsLeft_ > 0; }
  void OnPhysicsStep() override;

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}

 private:
  float reverseSecondsLeft_ = 0, blockedSeconds_ = 0;  // seconds, still to come and so far
  float side_ = 1;                                     // that it turns to meanwhile
  engine::vec3 lastPlace_{0};
};

/// Comes until it has the player before its gun, and shoots its way free on the way to him.
class TankEnemy : public TurretEnemy {
 public:
  std::vector<engine::Ref<engine::Object>> wheels;  // turn as it drives
  float wheelRadius = 0.4f;
  float length = 2.6f;                // it leans as the ground below its ends does
  engine::Ref<engine::Object> model;  // all that is seen
  DESCRIBE(TankEnemy, TurretEnemy, wheels, wheelRadius, length, model)
  REQUIRED(model)

  void OnFrame() override;
  bool IsArmoured() const override { return true; }

 protected:
  Common::BehaviourTrees::NodePtr ConstructRunToEnemy() override;
  float GetDistanceMultiplier(const engine::Object& target) const override;
  bool Aim() override;

 private:
  void Lean();
  float GroundAt(float ahead) const;

  engine::vec3 lastPosition_{0};
  float rolled_ = 0;              // that it has driven
  float slope_ = 0, height_ = 0;  // degrees; of its middle above its feet
};
