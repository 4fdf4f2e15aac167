#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "worlds/shop/shop_worlds.h"

/// A world's card in the shop. It shows the price, or "Play" once the player owns the world.
class WorldShopElement : public engine::Component {
 public:
  engine::Ref<engine::Button> mainButton;
  engine::Ref<engine::Image> mainScreen, topLabel, frame;
  engine::Ref<engine::Text> titleText, descriptionText, costText, topLabelText;
  /// `playText` is active if the player owns the world, otherwise `price`.
  engine::Ref<engine::Object> price, playText;
  engine::Ref<engine::Object> blocksArray;  // the row of icons of the world's recipes
  /// An inactive icon that is copied for each of the world's recipes.
  engine::Ref<engine::Image> blockPrefab;
  /// Multiplies the frame's colour on a world's card that is tagged neither "new" nor "popular".
  engine::Color baseFrameOffset;
  DESCRIBE(WorldShopElement, engine::Component, mainButton, mainScreen, topLabel, frame, titleText,
           descriptionText, costText, topLabelText, price, playText, blocksArray, blockPrefab,
           baseFrameOffset)
  REQUIRED(mainButton, mainScreen, topLabel, frame, titleText, descriptionText, costText,
           topLabelText, price, playText, blocksArray, blockPrefab)

  /// Fills the card from the shop's entry. `picture` is shown unless the world has a thumbnail of
  /// its own.
  void Init(const DownloadWorld& world, std::shared_ptr<engine::Sprite> picture);

 private:
  /// Returns the tag that the card's label shows: "new", else "popular", else "none".
  static std::string_view CheckTag(const DownloadWorld& world);
  void PrepareLabel(std::string_view tag);
  void CreateBlocks(const std::vector<Recipe>& recipes);
};
