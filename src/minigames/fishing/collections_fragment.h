#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"
#include "framework/states/fragment.h"
#include "minigames/fishing/fish.h"

/// A tile of the fish collection. A fish that was never caught is shown as a silhouette.
class FishCollectionEntry : public engine::Component {
 public:
  engine::Ref<engine::Image> fishSprite, raritySymbol;
  engine::Ref<engine::Text> fishName;
  engine::Color lockedColor;
  DESCRIBE(FishCollectionEntry, engine::Component, fishSprite, raritySymbol, fishName, lockedColor)
  REQUIRED(fishSprite, raritySymbol, fishName)

  void SetUp(const Fish& fish, bool caught);
};

/// The menu's tab with all kinds of fish and the player's records. The selected fish is shown
/// large.
class CollectionsFragment : public States::Fragment {
 public:
  engine::Ref<FishCollectionEntry> fishEntryTemplate;
  engine::Ref<engine::Object> scrollListContentView;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Image> outline;  // replaces the preview for a fish not caught yet
  engine::Ref<engine::Text> chosenName, chosenRarity, chosenWeight, allCountText, commonCountText,
      rareCountText, epicCountText, legendaryCountText, pointsCountText;
  engine::Ref<engine::Button> rodsButton;  // opens the recipe of the next better rod
  engine::Color chosenColor;
  DESCRIBE(CollectionsFragment, Fragment, fishEntryTemplate, scrollListContentView, preview,
           outline, chosenName, chosenRarity, chosenWeight, allCountText, commonCountText,
           rareCountText, epicCountText, legendaryCountText, pointsCountText, rodsButton,
           chosenColor)
  REQUIRED(fishEntryTemplate, scrollListContentView, preview, outline, chosenName, chosenRarity,
           chosenWeight, allCountText, commonCountText, rareCountText, epicCountText,
           legendaryCountText, pointsCountText, rodsButton)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;

 private:
  void Choose(const Fish& fish);
  void OpenRecipeOfNextRod();

  /// One tile for each fish, in the order of the FishTable.
  std::vector<engine::Ref<FishCollectionEntry>> entries_;
  const Fish* chosen_ = nullptr;
};
