#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"
#include "player/dressup/dressup_skin_list.h"
#include "player/looks/body_part.h"

/// What the wardrobe offers: an accessory, or a skin for the body or the legs.
struct DressupPiece {
  int id = 0;
  const DressupSkin* accessory = nullptr;  // none: a skin
  BodyPart part = BodyPart::Body;          // that the skin is for

  /// Nothing in a game without a wardrobe.
  static std::vector<DressupPiece> All();

  /// By which the player owns it.
  std::string Key() const;
  int Price() const;
  int LevelNeeded() const;
  bool Owned() const;
  bool Worn() const;
};

/// A piece in the list of the wardrobe.
class DressupClothingItem : public engine::Component {
 public:
  engine::Ref<engine::Text> coinPrice, glamourRequired;
  engine::Ref<engine::Image> itemImage;    // of a skin
  engine::Ref<engine::Preview> itemModel;  // of an accessory
  engine::Ref<engine::Object> glamourLock, lockedImage, buyItImage, boughtImage;
  DESCRIBE(DressupClothingItem, engine::Component, coinPrice, glamourRequired, itemImage, itemModel,
           glamourLock, lockedImage, buyItImage, boughtImage)
  REQUIRED(coinPrice, glamourRequired, itemImage, itemModel, glamourLock, lockedImage, buyItImage,
           boughtImage)

  DressupPiece piece;

  void SetValues(const DressupPiece& shown);
  /// `selected`: another press buys it.
  void Refresh(bool selected);
};
