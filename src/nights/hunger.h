#pragma once

#include "engine/core/object.h"

/// The player's food level. It falls while he plays, and at 0 he loses hit points. The level is
/// stored with the world.
class Hunger : public engine::Component {
 public:
  static constexpr float maxFeed = 100;
  /// The points that one unit of food adds to the level.
  static constexpr float DEFAULT_FOOD_VALUE = 15;
  static constexpr float HUNGER_LOSS_PER_SECOND = 0.2f;
  float lossPerSecond = HUNGER_LOSS_PER_SECOND;
  /// The id of a resource, such as fish, that a hungry player eats from the inventory; -1 for none.
  int foodResource = -1;
  DESCRIBE(Hunger, engine::Component, lossPerSecond, foodResource)

  float feedLevel() const;
  /// Raises the food level by `quantity` times DEFAULT_FOOD_VALUE, up to maxFeed.
  void Feed(int quantity);
  /// Raises the food level to at least half of maxFeed.
  void FillToHalf();
  /// Resets the food level to full, as in a new world.
  void Restart();
  void OnFrame() override;

 private:
  void Set(float feed);
  void EatFromInventory();

  float starvingSeconds_ = 0;  // seconds with an empty food level since hunger last hurt the player
};
