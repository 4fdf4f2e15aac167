/*
 * Keeps what a body shows apart from what is stored: SpawnItem changes the objects on the body and
 * writes the choice only when it is bought, and LoadClothesFromPrefs brings the body back to the
 * stored choice. At the start, the player's body gets missing defaults for hair and shoes stored
 * and then loads, while an NPC gets hair without touching the store.
 */
#include "player/dressup/dressup_clothes_placement.h"

#include "engine/core/log.h"
#include "engine/graphics/renderer.h"
#include "engine/store/store.h"

REGISTER_COMPONENT(DressupClothesPlacement)

using Placement = DressupSkin::Placement;

namespace {
// The key holds the placement's name, so renaming a placement loses the choice stored under the
// old name.
std::string CreateKey(Placement placement) {
  return "dressup.saved" + std::string(engine::NameOf(placement));
}

void SaveSkin(Placement placement, int id) {
  engine::Store::Set(CreateKey(placement), id);
  engine::Store::WriteSoon();
}

/// Selects the first item for this placement if the player has never chosen one.
void SelectDefault(Placement placement) {
  const auto all = DressupSkinList::instance->At(placement);
  // An item taken off is stored as -1, which counts as a choice here, so the default doesn't
  // return at the next start.
  if (!all.empty() && !engine::Store::Has(CreateKey(placement)))
    SaveSkin(placement, all.front()->id);
}
}  // namespace

int DressupClothesPlacement::GetSkinIndex(Placement placement) {
  return engine::Store::GetInt(CreateKey(placement), -1);
}

void DressupClothesPlacement::OnStart() {
  const auto* graphic = Owner().GetInParents<PlayerGraphic>(engine::Search::All);
  if (!DressupSkinList::instance || !graphic) return;
  if (graphic->isNPC) return SpawnRandomHair();
  SelectDefault(Placement::Hair);
  SelectDefault(Placement::Shoes);
  LoadClothesFromPrefs();
}

void DressupClothesPlacement::SpawnItem(const DressupSkin& skin, bool bought) {
  auto spot = std::ranges::find(prefabPlacements, skin.placement, &Spot::placement);
  if (spot == prefabPlacements.end())
    return engine::Log::Error(Owner().Name(), " has no place for ", engine::NameOf(skin.placement));
  // Has to come before the new id is noted, because it erases the placement's entry.
  DespawnItem(skin.placement);
  shownIds_[skin.placement] = skin.id;
  for (const auto& at : spot->transforms) {
    engine::Object& item = engine::CreateObject("accessory", at);
    item.Add<engine::Model>().mesh = skin.model;
    instantiatedObjects_[skin.placement].push_back(item);
  }
  if (skin.placement == Placement::Shoes) UpdateShoesMaterial();
  if (bought) SaveSkin(skin.placement, skin.id);
}

void DressupClothesPlacement::DespawnItem(Placement placement) {
  for (const auto& item : instantiatedObjects_[placement]) engine::Destroy(item.Get());
  instantiatedObjects_[placement].clear();
  shownIds_.erase(placement);
}

bool DressupClothesPlacement::Shows(const DressupSkin& skin) const {
  const auto shown = shownIds_.find(skin.placement);
  return shown != shownIds_.end() && shown->second == skin.id;
}

void DressupClothesPlacement::TakeItemOff(const DressupSkin& skin) {
  DespawnItem(skin.placement);
  SaveSkin(skin.placement, -1);
}

void DressupClothesPlacement::LoadClothesFromPrefs() {
  for (const Spot& spot : prefabPlacements) {
    DespawnItem(spot.placement);
    // A stored -1 matches no accessory, as their ids start at 0 or higher, so the place stays
    // empty.
    if (const auto* skin = DressupSkinList::instance->Find(GetSkinIndex(spot.placement)))
      SpawnItem(*skin, false);
  }
}

void DressupClothesPlacement::SpawnRandomHair() {
  const auto hair = DressupSkinList::instance->At(Placement::Hair);
  if (hair.empty()) return;
  // With 4 hairstyles, 0.5 gives index 2; a choice of 1 gives 4, which the limit below brings back
  // to 3.
  const float index = hairChoice.value_or(engine::Random::Value()) * float(hair.size());
  SpawnItem(*hair[std::min(std::size_t(index), hair.size() - 1)], false);
}

void DressupClothesPlacement::NextHair() {
  if (!DressupSkinList::instance) return;
  const auto hair = DressupSkinList::instance->At(Placement::Hair);
  if (!hair.empty()) SpawnItem(*hair[editorHairIndex_++ % hair.size()], false);
}

// Reads the model on the object that a shoe hangs on, so each attachment point for shoes needs a
// model of its own.
void DressupClothesPlacement::UpdateShoesMaterial() {
  for (const auto& shoe : instantiatedObjects_[Placement::Shoes])
    shoe->Get<engine::Model>()->materials = shoe->Parent()->Get<engine::Model>()->materials;
}
