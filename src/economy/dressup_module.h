#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The prices and prizes of the wardrobe. "Glamour" means experience points, "gold" means coins.
class DressupModule : public ModelModule {
 public:
  // The experience ("glamour") and coins ("gold") for an animal that likes the player's clothes
  const Setting<int> GetReactionGlamourValue{this, "dressup.reaction.glamour.value", 30};
  const Setting<int> GetReactionGoldValue{this, "dressup.reaction.gold.value", 5};
  // The base experience ("glamour") and coins ("gold") for the wardrobe's daily show
  const Setting<int> GetEventGlamourValue{this, "dressup.event.glamour.value", 1000};
  const Setting<int> GetEventGoldValue{this, "dressup.event.gold.value", 200};
  /// The coins that the wardrobe gives for a rewarded video.
  const Setting<int> GetAdGoldValue{this, "dressup.ad.gold.value", 1000};
  // The price in coins of each piece of clothing, by its id
  const SettingSeries<int> GetClothesItemBasePriceValue{this, "dressup.item.base.price.{0}", 118,
                                                        10};
  /// The level that the player needs for each piece of clothing, by its id.
  const SettingSeries<int> GetClothesItemPrestigeRequired{
      this, "dressup.item.prestige.required.{0}", 118, 0};
};

}  // namespace Common::Managers
