// How monsters get to the player. To other places they go as all creatures do.
#pragma once

#include "mobs/mob_navigator.h"
#include "mobs/monsters/scent.h"

/// Follows the player's scent, and stays at the wall where it ends.
class MonsterNavigator : public MobNavigator {
 public:
  float keepsAway = 1.5f;  // so near to the player it stands still
  DESCRIBE(MonsterNavigator, MobNavigator, keepsAway)

  void SetDestination(engine::vec3 point) override;
  void Face(engine::vec3 point);
  /// A wall is all that is between it and the next stretch of its way.
  bool IsAtWall() const;

  void OnPhysicsStep() override;

 protected:
  bool EndMovementCondition() const override;
  void UpdateMovement() override;
  void UpdateJump() override;
  /// Where it goes next, on its way to the player.
  virtual engine::vec3 Next(const Scent::Way& way) const { return way.next; }
  /// Something solid is right before it: at that height above its feet, or anywhere.
  bool IsBlocked(engine::vec3 way, float height) const;
  bool IsBlocked(engine::vec3 way) const;

  std::optional<Scent::Way> scent_;  // none while it isn't after the player
  engine::vec3 next_{0};

 private:
  bool HasArrived() const;
  void Smell();
  engine::vec3 Aside() const;

  double smellsAgain_ = 0;
  engine::vec3 aside_{0};
};

/// Climbs whatever is in its way, in hops.
class SpiderNavigator : public MonsterNavigator {
 public:
  DESCRIBE(SpiderNavigator, MonsterNavigator)

 protected:
  void UpdateJump() override;
  engine::vec3 Next(const Scent::Way& way) const override;

 private:
  double lastHop_ = 0;
};

/// Floats through the air, but through no wall.
class GhostNavigator : public MonsterNavigator {
 public:
  DESCRIBE(GhostNavigator, MonsterNavigator)

  void OnStart() override;

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}
  engine::vec3 Next(const Scent::Way& way) const override;
  void EndMovement() override;
};
