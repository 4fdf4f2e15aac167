#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "worlds/shop/shop_worlds.h"

/// A world in the shop, with its price or the invitation to play it.
class WorldShopElement : public engine::Component {
 public:
  engine::Ref<engine::Button> mainButton;
  engine::Ref<engine::Image> mainScreen, topLabel, frame;
  engine::Ref<engine::Text> titleText, descriptionText, costText, topLabelText;
  engine::Ref<engine::Object> price, playText;  // one of them is seen
  engine::Ref<engine::Object> blocksArray;      // pictures of what the world brings
  engine::Ref<engine::Image> blockPrefab;       // one of them, switched off in the view
  engine::Color baseFrameOffset;  // multiplies the frame's colour on a card without a tag
  DESCRIBE(WorldShopElement, engine::Component, mainButton, mainScreen, topLabel, frame, titleText,
           descriptionText, costText, topLabelText, price, playText, blocksArray, blockPrefab,
           baseFrameOffset)
  REQUIRED(mainButton, mainScreen, topLabel, frame, titleText, descriptionText, costText,
           topLabelText, price, playText, blocksArray, blockPrefab)

  /// `picture` is shown until the world has a screenshot of its own.
  void Init(const DownloadWorld& world, std::shared_ptr<engine::Sprite> picture);

 private:
  /// Returns "new", "popular" or "none".
  static std::string_view CheckTag(const DownloadWorld& world);
  void PrepareLabel(std::string_view tag);
  void CreateBlocks(const std::vector<Recipe>& recipes);
};
