#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"
#include "player/dressup/dressup_skin_list.h"
#include "player/looks/body_part.h"

/// One item of the wardrobe: an accessory, or a skin for the body or the legs.
struct DressupPiece {
  int id = 0;
  /// The accessory that this item is; null if the item is a skin.
  const DressupSkin* accessory = nullptr;
  BodyPart part = BodyPart::Body;  // the body part that a skin dresses

  /// All items of the wardrobe; empty in an edition without one.
  static std::vector<DressupPiece> All();

  /// The key under which the inventory records that the item is owned.
  std::string Key() const;
  int Price() const;
  int LevelNeeded() const;
  bool Owned() const;
  bool Worn() const;
};

/// The tile of one item in the wardrobe's list.
class DressupClothingItem : public engine::Component {
 public:
  engine::Ref<engine::Text> coinPrice, glamourRequired;
  engine::Ref<engine::Image> itemImage;    // shows a skin
  engine::Ref<engine::Preview> itemModel;  // shows an accessory
  engine::Ref<engine::Object> glamourLock, lockedImage, buyItImage, boughtImage;
  std::shared_ptr<engine::Mesh> head;  // wears the hairstyles
  DESCRIBE(DressupClothingItem, engine::Component, coinPrice, glamourRequired, itemImage, itemModel,
           glamourLock, lockedImage, buyItImage, boughtImage, head)
  REQUIRED(coinPrice, glamourRequired, itemImage, itemModel, glamourLock, lockedImage, buyItImage,
           boughtImage, head)

  DressupPiece piece;

  void SetValues(const DressupPiece& shown);
  /// Updates the tile's locks. `selected` shows "Buy" on an item that isn't owned, and `worn` marks
  /// what the figure has on.
  void Refresh(bool selected, bool worn);
};
