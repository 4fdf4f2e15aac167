#pragma once

#include "mobs/army/enemy_machine.h"
#include "mobs/army/flight_system.h"

/// The enemy plane's AI. It circles around the player, and from time to time dives at a target and
/// fires at it. It stays with the player instead of despawning with its chunk.
class AIPlaneController : public EnemyMachine {
 public:
  enum class AIState {
    Idle,       ///< flies towards the player without looking for targets, until within FlyDistance
    Patrol,     ///< circles
    Attacking,  ///< dives at the target
    TurnPosition  ///< flies off, to gain room for the next dive
  };
  /// How the target moved in the last physics step.
  enum class TargetBehavior { Static, Moving, Flying };

  Gun gun{.chanceToHit = 0.1f};
  engine::Ref<engine::Object> barrel;
  AIState AIstate = AIState::Patrol;
  float shootingRateHz = 6;
  float attackAngle = 30;    // the plane fires at targets within this many degrees of its nose
  float FlyDistance = 1000;  // about the farthest that the plane flies from the player
  /// The chance in percent that the plane, after flying away to turn, attacks instead of
  /// patrolling.
  int AttackRate = 80;
  float TimeToLock = 4;  // the least seconds from spawning to the first attack
  float patrolHeight = 27, attackHeight = 15;  // the heights that it aims for, above the terrain
  DESCRIBE(AIPlaneController, EnemyMachine, gun, barrel, AIstate, shootingRateHz, attackAngle,
           FlyDistance, AttackRate, TimeToLock, patrolHeight, attackHeight)
  REQUIRED(barrel)

  TargetBehavior targetHavior() const { return targetHavior_; }
  bool DespawnsWithItsChunk() const override { return false; }
  void Die() override;
  void OnStart() override;
  void OnPhysicsStep() override;

 protected:
  Top ConstructTopParallelNode() override;
  bool HasCrashed() const override;
  bool TryToSpawnAgain() override;

 private:
  void Think();
  void TargetBehaviorCal();
  void Change(AIState state);
  void turnPosition();
  void shootTarget(engine::vec3 point);
  void ComeFrom(engine::vec3 direction);

  engine::Ref<FlightSystem> flight_;
  engine::Ref<const engine::Object> target_;
  TargetBehavior targetHavior_ = TargetBehavior::Static;
  engine::vec3 lastTargetPosition_{0};
  double stateChangeTime_ = 0, firstAttackTime_ = 0, nextShotTime_ = 0, nextSearchTime_ = 0;
  /// The centre of the area that the plane patrols: the player's feet, updated every physics step.
  engine::vec3 battlePosition_{0};
  /// The direction in which the plane flies away in AIState::TurnPosition.
  engine::vec3 directionTurn_{0};
};
DESCRIBE_ENUM_IN(AIPlaneController, AIState, Idle, Patrol, Attacking, TurnPosition)
