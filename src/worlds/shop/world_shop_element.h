#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "worlds/shop/shop_worlds.h"

/// A world in the shop, with its price or the invitation to play it.
class WorldShopElement : public engine::Component {
 public:
  engine::Ref<engine::Button> mainButton;
  engine::Ref<engine::Image> mainScreen, topLabel;
  engine::Ref<engine::Text> titleText, descriptionText, costText, topLabelText;
  engine::Ref<engine::Object> price, playText;  // one of them is seen
  engine::Ref<engine::Object> blocksArray;      // pictures of what the world brings
  engine::Ref<engine::Image> blockPrefab;       // one of them, switched off in the view
  DESCRIBE(WorldShopElement, engine::Component, mainButton, mainScreen, topLabel, titleText,
           descriptionText, costText, topLabelText, price, playText, blocksArray, blockPrefab)
  REQUIRED(mainButton, mainScreen, topLabel, titleText, descriptionText, costText, topLabelText,
           price, playText, blocksArray, blockPrefab)

  std::string worldId;

  void Init(const DownloadWorld& world);

 private:
  void PrepareLabel(const DownloadWorld& world);
  void CreateBlocks(const std::vector<Recipe>& recipes);
};
