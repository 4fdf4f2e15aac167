#include "worlds/storage/player_worlds.h"

#include <algorithm>

#include "common/core/stored_record.h"
#include "common/scene/misc.h"

namespace {
struct BoughtWorld {
  std::string name;  // the world's id
  std::int32_t timestamp = 0;
  DESCRIBE(BoughtWorld, void, name, timestamp)
};

std::vector<BoughtWorld> BoughtWorlds() {
  using List = std::vector<BoughtWorld>;
  return Common::Utils::ReadStored<List>(PlayerWorlds::WORLDS_KEY).value_or(List());
}
}  // namespace

bool PlayerWorlds::IsWorldBought(const std::string& worldId) { return GetTimeOfBuy(worldId) >= 0; }

std::int32_t PlayerWorlds::GetTimeOfBuy(const std::string& worldId) {
  auto worlds = BoughtWorlds();
  auto found = std::ranges::find(worlds, worldId, &BoughtWorld::name);
  return found == worlds.end() ? -1 : found->timestamp;
}

void PlayerWorlds::OnWorldBought(const std::string& worldId) {
  if (IsWorldBought(worldId)) return;
  auto worlds = BoughtWorlds();
  worlds.push_back({worldId, Common::Utils::Misc::GetTimeStamp()});
  engine::Store::Set(WORLDS_KEY, Common::Utils::JSONHelper::ToJSON(worlds));
  engine::Store::Flush();
}
