/*
 * Gathers the wardrobe's pieces and shows one of them in a tile: a skin as a sprite, an accessory
 * as a model built for the preview. SetValues stores the piece and fills in its picture, price and
 * level. Refresh then asks the stored piece whether it is owned, so it comes second and can be
 * repeated when the selection or the ownership changes.
 */
#include "player/dressup/dressup_clothing_item.h"

#include "economy/dressup_module.h"
#include "framework/config/model_manager.h"
#include "player/dressup/dressup_clothes_placement.h"
#include "player/inventory/player_data.h"
#include "player/looks/skin_list.h"
#include "player/progress/progress_manager.h"
#include "ports/soft_currency.h"

REGISTER_COMPONENT(DressupClothingItem)

std::vector<DressupPiece> DressupPiece::All() {
  std::vector<DressupPiece> pieces;
  if (!DressupSkinList::instance) return pieces;
  // The pieces point into the list, so it mustn't grow or shrink while they are in use.
  for (const DressupSkin& skin : DressupSkinList::instance->possibleSkins)
    pieces.push_back({skin.id, &skin});
  for (const Skin& skin : SkinList::ForPlayer()->possibleSkins)
    for (BodyPart part : {BodyPart::Body, BodyPart::Legs})
      pieces.push_back({skin.id, nullptr, part});
  return pieces;
}

// A skin's body and legs share its id, so the key adds the part to let each be owned separately.
std::string DressupPiece::Key() const {
  return accessory ? std::to_string(id) : engine::Join(id, ".", engine::NameOf(part));
}
int DressupPiece::Price() const { return SoftCurrency::get().ClothesCost(Key()); }
int DressupPiece::LevelNeeded() const {
  return Gameplay::ModelManager::Of<Common::Managers::DressupModule>()
      .GetClothesItemPrestigeRequired(id);
}
bool DressupPiece::Owned() const {
  return Price() <= 0 || PlayerData::get().playerItems.IsItemUnlocked(Key());
}
bool DressupPiece::Worn() const {
  return accessory ? DressupClothesPlacement::IsSelected(*accessory)
                   : PlayerGraphic::SavedCloth(part) == id;
}

void DressupClothingItem::SetValues(const DressupPiece& shown) {
  piece = shown;
  coinPrice->text = std::to_string(piece.Price());
  glamourRequired->text = std::to_string(piece.LevelNeeded());
  itemImage->Owner().SetActive(!piece.accessory);
  itemModel->Owner().SetActive(piece.accessory);
  if (!piece.accessory) {
    itemImage->sprite = SkinList::ForPlayer()->getSprite(piece.part, piece.id);
    return;
  }
  const DressupSkin& item = *piece.accessory;
  const engine::vec3 middle = item.model->GetBounds().center;
  engine::Object& object = engine::CreateObject("accessory");
  object.SetLocalAngles({0, itemModel->turn, 0});
  // Returns the model's own list of materials, so that assigning to the result of a call dresses
  // that model.
  auto add = [&](const std::shared_ptr<engine::Mesh>& mesh, engine::vec3 position) -> auto& {
    engine::Object& part = engine::CreateObject("model", &object);
    part.SetLocalPosition(position);
    auto& model = part.Add<engine::Model>();
    model.mesh = mesh;
    return model.materials;
  };
  if (item.placement == DressupSkin::Placement::Hair) {
    const auto& heads = *DressupSkinList::instance;
    // Hair and head both stay at the origin, uncentred, so that they keep their places relative to
    // each other.
    add(item.model, {});
    add(head, {}) = {heads.GetHeadMaterial(heads.HeadOf(*piece.accessory))};
  } else if (item.placement == DressupSkin::Placement::Shoes) {
    const auto look = SkinList::ForPlayer()->GetClothes(PlayerGraphic::SavedCloth(BodyPart::Legs));
    // Subtracting the middle centres each shoe on its side, 0.14 units from the origin; both take
    // the look of the saved legs.
    for (float side : {-0.14f, 0.14f}) add(item.model, side * engine::Right - middle) = {look};
  } else {
    add(item.model, -middle);
  }
  itemModel->Show(object);
}

void DressupClothingItem::Refresh(bool selected, bool worn) {
  const bool owned = piece.Owned();
  lockedImage->SetActive(!owned);
  // An owned item shows no level lock, even if the player's level is below the one it needs.
  glamourLock->SetActive(!owned && Common::Managers::Manager::Get<ProgressManager>().level() <
                                       piece.LevelNeeded());
  buyItImage->SetActive(selected && !owned);
  boughtImage->SetActive(worn);
}
