#pragma once

#include "engine/core/object.h"

/// The player's food level. It falls while he plays, and at 0 he loses hit points. The level is
/// stored with the world.
class Hunger : public engine::Component {
 public:
  static constexpr float maxFeed = 100;
  static constexpr float DEFAULT_FOOD_VALUE = 15;  // the level that one unit of food restores
  static constexpr float HUNGER_LOSS_PER_SECOND = 0.2f;
  float lossPerSecond = HUNGER_LOSS_PER_SECOND;
  /// The id of a resource, such as fish, that a hungry player eats from the inventory; -1 for none.
  int foodResource = -1;
  DESCRIBE(Hunger, engine::Component, lossPerSecond, foodResource)

  float feedLevel() const;
  /// Eats `quantity` units of food.
  void Feed(int quantity);
  /// Raises the level to at least half.
  void FillToHalf();
  /// Makes the level that of a new world: full.
  void Restart();
  void OnFrame() override;

 private:
  void Set(float feed);
  void EatFromInventory();

  float starvingSeconds_ = 0;  // since the last starvation hit
};
