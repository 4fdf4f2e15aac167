#include "worlds/shop/shop_worlds.h"

#include <algorithm>

#include "common/core/conversions.h"
#include "economy/product_model.h"
#include "worlds/storage/player_worlds.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(ShopWorlds)

namespace {
WorldDataPtr MakeRecord(const DownloadWorld& offer) {
  auto world = std::make_shared<WorldData>();
  world->uniqueId = offer.id;
  world->name = Common::Managers::TranslationsManager::GetText(offer.title, offer.display_name);
  world->landscape = offer.landscape;
  world->recepies = offer.recepies;
  world->questLimit = offer.quest_limit;
  world->resources = true;
  world->resourcesPath = "shop";
  world->resourcesSubfolderPath = "/" + offer.id;
  return world;
}
}  // namespace

bool DownloadWorld::HasTag(std::string_view tag) const {
  return std::ranges::count(Split(std::string_view(tags), ','), tag) > 0;
}

bool ShopWorlds::IsBought(const DownloadWorld& world) {
  return world.starting_world == 1 || PlayerWorlds::IsWorldBought(world.id);
}

bool ShopWorlds::IsThere(const DownloadWorld& world) {
  return Get<SavedWorldManager>().GetWorldById(world.id) ||
         !engine::Resources::List(MakeRecord(world)->GetResourcesPath(), ".txt").empty();
}

void ShopWorlds::AddToPlayersWorlds(const DownloadWorld& world) {
  auto& worlds = Get<SavedWorldManager>();
  if (!worlds.GetWorldById(world.id)) worlds.AddWorld(MakeRecord(world));
}

void ShopWorlds::Init() {
  auto& model = ZantheCraftModelDownloader::get();
  model.parseWorlds = [this](const auto& worlds) {
    worlds_ = *Common::Utils::JSONHelper::Deserialize<std::vector<DownloadWorld>>(worlds);
    std::ranges::stable_sort(worlds_, {}, &DownloadWorld::sort_order);
  };
  // The one that the game brings along is never older than the one it kept.
  model.ParseMain(engine::LoadText("Backup/zantheConfigurationBackup").value_or(""));
}
