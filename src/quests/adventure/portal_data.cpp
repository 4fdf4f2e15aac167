/*
 * Answers which resources portals need and which portal entry belongs to the current world. The
 * entries are ordered by the worlds' shipped numbers.
 */
#include "quests/adventure/portal_data.h"

#include <algorithm>

#include "player/inventory/player_data.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(PortalDataHolder)

bool PortalData::CanPlayerUsePortal() const {
  const PlayerItems& items = PlayerData::get().playerItems;
  // An empty list of needed resources counts as fulfilled.
  return std::ranges::all_of(neededResources, [&](const Resource& needed) {
    return items.GetResourcesCount(needed.id) > 0;
  });
}

const PortalData* PortalDataHolder::Here() const {
  if (portalData.empty()) return nullptr;
  const auto number =
      Common::Managers::Manager::Get<SavedWorldManager>().GetCurrentWorld().ShippedNumber();
  // With three entries, world number 1 gets the second one. A world without a number, or with
  // number 3 or more, shares the last.
  return number && *number < std::ssize(portalData) ? &portalData[*number] : &portalData.back();
}

bool PortalDataHolder::IsItemAPortalItem(int id) const {
  return std::ranges::any_of(portalData, [&](const PortalData& portal) {
    return std::ranges::find(portal.neededResources, id, &Resource::id) !=
           portal.neededResources.end();
  });
}
