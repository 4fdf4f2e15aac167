/*
 * Keeps the owned worlds in one stored record that pairs each world's id with the time it was
 * acquired. The other queries rest on GetTimeOfBuy: IsWorldBought tests its result, and
 * OnWorldBought asks IsWorldBought before it appends and saves.
 */
#include "worlds/storage/player_worlds.h"

#include <algorithm>

#include "common/core/stored_record.h"
#include "common/scene/misc.h"
#include "framework/stats/stats_manager.h"
#include "ports/soft_currency.h"

namespace {
struct BoughtWorld {
  std::string name;  // the world's id
  std::int32_t timestamp = 0;
  DESCRIBE(BoughtWorld, void, name, timestamp)
};

Common::Utils::StoredRecord<std::vector<BoughtWorld>> bought(PlayerWorlds::WORLDS_KEY);
}  // namespace

void PlayerWorlds::LoadFromPlayerPrefs() { bought = decltype(bought)(WORLDS_KEY); }

bool PlayerWorlds::IsWorldBought(const std::string& worldId) { return GetTimeOfBuy(worldId) >= 0; }

std::int32_t PlayerWorlds::GetTimeOfBuy(const std::string& worldId) {
  auto found = std::ranges::find(*bought, worldId, &BoughtWorld::name);
  return found == bought->end() ? -1 : found->timestamp;
}

void PlayerWorlds::OnWorldBought(const std::string& worldId, int price) {
  using Common::Managers::Manager, Common::Managers::StatsManager;
  // SavedWorldManager::RebuildList calls this for shipped worlds at each rebuild. Returning here
  // keeps the first time of purchase and avoids a second entry.
  if (IsWorldBought(worldId)) return;
  bought->push_back({worldId, Common::Utils::Misc::GetTimeStamp()});
  bought.SaveNow();
  // The purchase is already saved at this point, so it counts even without a statistics manager.
  if (Manager::Contains<StatsManager>())
    Manager::Get<StatsManager>().OnWorldBought(worldId, SoftCurrency::get().GetSoftCurrency(),
                                               price);
}
