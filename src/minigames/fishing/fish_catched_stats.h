#pragma once

#include <array>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "minigames/fishing/fishing_manager.h"

/// How a rarity is called and coloured.
struct FishesRarity {
  static std::string Name(int rarity);
  static engine::Color Color(int rarity);
};

/// "1.25kg"
std::string WeightText(int grams);

/// Tells what the player has just caught, and what it brought him.
class FishCatchedStats : public engine::Component {
 public:
  engine::Ref<engine::Text> fishName, fishWeight, fishPoints, fishRarity, collected;
  engine::Ref<engine::Image> raritySymbolBackgroundImage;
  engine::Ref<engine::Object> unlocked, record;  // ribbons
  engine::Ref<engine::Object> given;  // one element for each resource, made from the first
  DESCRIBE(FishCatchedStats, engine::Component, fishName, fishWeight, fishPoints, fishRarity,
           collected, raritySymbolBackgroundImage, unlocked, record, given)
  REQUIRED(fishName, fishWeight, fishPoints, fishRarity, collected, raritySymbolBackgroundImage,
           unlocked, record, given)

  void ShowFishStats(const FishingManager& game);
  void HideFishStats() { Owner().SetActive(false); }
};
