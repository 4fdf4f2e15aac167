#pragma once

#include <array>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "minigames/fishing/fishing_manager.h"

/// Gives the translated name and the colour of a Fish::Rarity.
struct FishesRarity {
  static std::string Name(int rarity);
  static engine::Color Color(int rarity);
};

/// Formats a weight, such as "1.25kg".
std::string WeightText(int grams);

/// The panel that shows the fish just caught, and its rewards.
class FishCatchedStats : public engine::Component {
 public:
  engine::Ref<engine::Text> fishName, fishWeight, fishPoints, fishRarity, collected;
  engine::Ref<engine::Image> raritySymbolBackgroundImage;
  /// The ribbons shown for the first catch of a kind of fish, and for a new weight record.
  engine::Ref<engine::Object> unlocked, record;
  /// The row of rewards; its first child is copied for each reward.
  engine::Ref<engine::Object> given;
  DESCRIBE(FishCatchedStats, engine::Component, fishName, fishWeight, fishPoints, fishRarity,
           collected, raritySymbolBackgroundImage, unlocked, record, given)
  REQUIRED(fishName, fishWeight, fishPoints, fishRarity, collected, raritySymbolBackgroundImage,
           unlocked, record, given)

  void ShowFishStats(const FishingManager& game);
  void HideFishStats() { Owner().SetActive(false); }
};
