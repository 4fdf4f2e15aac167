#include "quests/adventure/portal_data.h"

#include <algorithm>

#include "player/inventory/player_data.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(PortalDataHolder)

bool PortalData::CanPlayerUsePortal() const {
  const PlayerItems& items = PlayerData::get().playerItems;
  return std::ranges::all_of(neededResources, [&](const Resource& needed) {
    return items.GetResourcesCount(needed.id) > 0;
  });
}

const PortalData* PortalDataHolder::Here() const {
  const int world = Common::Managers::Manager::Get<SavedWorldManager>().currentWorldDataIndex();
  if (portalData.empty() || world < 0) return nullptr;
  return &portalData[std::min<std::size_t>(world, portalData.size() - 1)];
}

bool PortalDataHolder::IsItemAPortalItem(int id) const {
  return std::ranges::any_of(portalData, [&](const PortalData& portal) {
    return std::ranges::find(portal.neededResources, id, &Resource::id) !=
           portal.neededResources.end();
  });
}
