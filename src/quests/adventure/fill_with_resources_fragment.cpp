/*
 * Fills the rows of a resource panel. Init chooses the source list, keeps either the portal items
 * or the others, and passes the rest to Fill, which writes name, picture and count into each row.
 * The same class thus serves both kinds of list, depending on isPortalList.
 */
#include "quests/adventure/fill_with_resources_fragment.h"

#include "framework/devtools/developer_mode.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "quests/quest_ui_element.h"

namespace States {

REGISTER_COMPONENT(FillWithResourcesFragment)

namespace {
std::vector<Resource> Listed() {
  const auto& bag = PlayerData::get().playerItems;
  const auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  if (!developer || !developer->isDeveloper()) return bag.GetResourcesList();
  std::vector<Resource> all;
  // Takes the ids from the catalogue instead of the bag, so resources that the player doesn't have
  // are listed too, with their count from the bag.
  for (int id : CraftingCatalogue::get().ResourceIds())
    all.push_back({id, bag.GetResourcesCount(id)});
  return all;
}
}  // namespace

void FillWithResourcesFragment::Init(std::shared_ptr<FragmentStartParameter> parameter) {
  FillScrollListFragment::Init(std::move(parameter));
  // Needs the quest manager with its portal data holder already set, as the holder is dereferenced
  // without a check.
  const auto& portals = *Common::Managers::Manager::Get<AdventureQuestManager>().portalDataHolder;
  auto items = Listed();
  std::erase_if(items, [&](const Resource& item) {
    // Removes an item when its kind differs from the wanted one. With isPortalList false, a portal
    // item compares true with false and goes, while an ordinary item compares false with false and
    // stays.
    return portals.IsItemAPortalItem(item.id) != isPortalList;
  });
  Fill(items);
}

void FillWithResourcesFragment::Fill(const std::vector<Resource>& items) {
  FillScrollListFragment::Fill(items, [](engine::Object& object, const Resource& item) {
    auto* element = object.Get<QuestItemElement>();
    if (!element) return;
    element->description->defaultText = QuestSystems::Adventure::RewardBase::NameOf(item.id);
    element->FillWithInfo(std::to_string(item.id),
                          CraftingCatalogue::get().GetResourceImage(item.id));
    element->SetText(std::to_string(item.count));
    element->itemId = item.id;
  });
}

}  // namespace States
