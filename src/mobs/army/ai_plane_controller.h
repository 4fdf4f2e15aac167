#pragma once

#include "mobs/army/enemy_machine.h"
#include "mobs/army/flight_system.h"

/// Circles around the player, and comes down on him or his friends from time to time, shooting
/// ahead. It goes where he goes, and not with the land below it.
class AIPlaneController : public EnemyMachine {
 public:
  enum class AIState { Patrol, Attacking, TurnPosition };

  Gun gun;
  engine::Ref<engine::Object> barrel;
  float shootingRateHz = 6;
  float attackAngle = 32;                      // degrees from its nose within which it shoots
  float flyDistance = 45;                      // from the player, at most
  float attackRate = 0.75f;                    // how often it comes back at once for another attack
  float timeToLock = 4;                        // seconds in which it only circles
  float patrolHeight = 27, attackHeight = 15;  // above the land
  DESCRIBE(AIPlaneController, EnemyMachine, gun, barrel, shootingRateHz, attackAngle, flyDistance,
           attackRate, timeToLock, patrolHeight, attackHeight)
  REQUIRED(barrel)

  AIState state() const { return state_; }
  bool LeavesWithItsLand() const override { return false; }
  void Die() override;
  void OnStart() override;
  void OnPhysicsStep() override;

 protected:
  Top ConstructTopParallelNode() override;
  bool HasCrashed() const override;
  bool TryToSpawnAgain() override;

 private:
  void Think();
  void Change(AIState state);
  void TurnAway();
  void ShootAt(engine::vec3 point);
  void ComeFrom(engine::vec3 direction);

  engine::Ref<FlightSystem> flight_;
  engine::Ref<const engine::Object> target_;
  AIState state_ = AIState::Patrol;
  double changedAt_ = 0, locksAt_ = 0, shootsAgain_ = 0, looksAgain_ = 0;
  engine::vec3 center_{0};  // where the player was seen last
  engine::vec3 outwards_{0};
};
