/*
 * Numbers the accessories in list order, from the count of the player's skins upwards, and pairs
 * hairstyles with heads by those numbers. Stored choices refer to the numbers too, so moving an
 * accessory in the list changes what they mean.
 */
#include "player/dressup/dressup_skin_list.h"

#include "player/looks/skin_manager.h"

REGISTER_COMPONENT(DressupSkinList)

std::vector<const engine::Type*> DressupSkinList::GetDependencies() {
  return {&engine::Type::Of<SkinManager>()};
}

void DressupSkinList::Init() {
  int id = static_cast<int>(SkinList::ForPlayer()->possibleSkins.size());
  for (DressupSkin& skin : possibleSkins) skin.id = id++;
  for (const auto& head : heads) headsMaterials_.push_back(SkinList::MaterialOf(head));
  // Set last, so that code which finds an instance also finds the ids and materials.
  instance = this;
}

const DressupSkin* DressupSkinList::Find(int id) const {
  auto found = std::ranges::find(possibleSkins, id, &DressupSkin::id);
  return found == possibleSkins.end() ? nullptr : &*found;
}

std::vector<const DressupSkin*> DressupSkinList::At(DressupSkin::Placement placement) const {
  std::vector<const DressupSkin*> all;
  for (const DressupSkin& skin : possibleSkins)
    if (skin.placement == placement) all.push_back(&skin);
  return all;
}

int DressupSkinList::HeadOf(const DressupSkin& hair) const {
  // With 3 heads, a hairstyle whose id is 4 above the first one's gets head 1.
  return (hair.id - At(DressupSkin::Placement::Hair).front()->id) % static_cast<int>(heads.size());
}

std::shared_ptr<engine::Material> DressupSkinList::GetHeadMaterial(int index) const {
  return headsMaterials_.at(static_cast<std::size_t>(index) % headsMaterials_.size());
}
