// The navigators that lead monsters to the player. To other destinations they walk like any mob.
#pragma once

#include "mobs/mob_navigator.h"
#include "mobs/monsters/scent.h"

/// Follows the path to the player (scent.h). If that leads through a wall, it stops at the wall.
class MonsterNavigator : public MobNavigator {
 public:
  float keepsAway = 1.5f;  // the monster stops at this horizontal distance from the player
  DESCRIBE(MonsterNavigator, MobNavigator, keepsAway)

  void SetDestination(engine::vec3 point) override;
  void Face(engine::vec3 point);
  /// True if the monster stands at a wall that blocks its path to the player, or right above or
  /// below him with ground between them.
  bool IsAtWall() const;

  void OnPhysicsStep() override;

 protected:
  bool EndMovementCondition() const override;
  void UpdateMovement() override;
  void UpdateJump() override;
  /// The point that the monster steers towards next on its path to the player.
  virtual engine::vec3 NextWaypoint(const Scent::Path& path) const { return path.next; }
  /// True if a solid block is right in front of the monster in that direction, at `height` above
  /// its feet or, without that argument, at any height of its body.
  bool IsBlocked(engine::vec3 direction, float height) const;
  bool IsBlocked(engine::vec3 direction) const;

  std::optional<Scent::Path> path_;  // the monster's path to the player; none while not chasing
  engine::vec3 waypoint_{0};

 private:
  bool HasArrived() const;
  void UpdatePath();
  engine::vec3 Separation() const;

  double nextPathUpdate_ = 0;
  engine::vec3 separation_{0};  // the direction away from other mobs that are too close
};

/// The navigator of spiders, which climb up walls by hopping against them.
class SpiderNavigator : public MonsterNavigator {
 public:
  DESCRIBE(SpiderNavigator, MonsterNavigator)

 protected:
  void UpdateJump() override;
  engine::vec3 NextWaypoint(const Scent::Path& path) const override;

 private:
  double lastHop_ = 0;
};

/// The navigator of ghosts, which fly to the player but can't pass through walls.
class GhostNavigator : public MonsterNavigator {
 public:
  DESCRIBE(GhostNavigator, MonsterNavigator)

  void OnStart() override;

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}
  engine::vec3 NextWaypoint(const Scent::Path& path) const override;
  void EndMovement() override;
};
