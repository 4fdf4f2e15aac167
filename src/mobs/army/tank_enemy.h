#pragma once

#include "mobs/army/enemy_machine.h"
#include "mobs/monsters/monster_navigator.h"

/// Drives like a tracked vehicle: only forwards and backwards, turning on the spot. It climbs steps
/// of one block, and reverses away from higher obstacles.
class TankNavigator : public MonsterNavigator {
 public:
  DESCRIBE(TankNavigator, MonsterNavigator)

  /// True while the tank reverses away from an obstacle.
  bool IsStuck() const { return reverseSecondsLeft_ > 0; }
  void OnPhysicsStep() override;

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}

 private:
  float reverseSecondsLeft_ = 0, blockedSeconds_ = 0;
  float side_ = 1;  // which way the tank turns while reversing: 1 right, -1 left
  engine::vec3 lastPosition_{0};
};

/// The enemy tank. It approaches until it can shoot at the player, and blasts obstacles out of its
/// way.
class TankEnemy : public TurretEnemy {
 public:
  /// The wheel models, which turn as the tank drives.
  std::vector<engine::Ref<engine::Object>> wheels;
  float wheelRadius = 0.4f;
  float length = 2.6f;  // the distance between the front and rear ground samples that tilt the tank
  engine::Ref<engine::Object> model;  // the parent of all visible parts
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
  float GroundAt(float distance) const;

  engine::vec3 lastPosition_{0};
  float rolled_ = 0;  // the distance driven, modulo a wheel's circumference
  /// The tank model's pitch in degrees, and its height above its object's origin.
  float slope_ = 0, height_ = 0;
};
