#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Prices and prizes of dressing up. Glamour is experience, gold is coins.
class DressupModule : public ModelModule {
 public:
  // When an animal likes the player's clothes.
  const Setting<int> GetReactionGlamourValue{this, "dressup.reaction.glamour.value", 30};
  const Setting<int> GetReactionGoldValue{this, "dressup.reaction.gold.value", 5};
  // For the day's event.
  const Setting<int> GetEventGlamourValue{this, "dressup.event.glamour.value", 1000};
  const Setting<int> GetEventGoldValue{this, "dressup.event.gold.value", 200};
  // Of each piece.
  const SettingSeries<int> GetClothesItemBasePriceValue{this, "dressup.item.base.price.{0}", 118,
                                                        10};
  /// The level that the player needs.
  const SettingSeries<int> GetClothesItemPrestigeRequired{
      this, "dressup.item.prestige.required.{0}", 118, 0};
};

}  // namespace Common::Managers
