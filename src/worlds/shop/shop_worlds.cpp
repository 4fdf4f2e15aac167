#include "worlds/shop/shop_worlds.h"

#include <algorithm>

#include "common/core/conversions.h"
#include "economy/product_model.h"
#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "ports/world_server.h"
#include "screens/loading/loading_state.h"
#include "screens/popups/generic_popup_state.h"
#include "worlds/storage/player_worlds.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_package.h"

REGISTER_COMPONENT(ShopWorlds)

namespace {
/// What may be different in a later model.
void Describe(WorldData& world, const DownloadWorld& offer) {
  world.recepies = offer.recepies;
  world.questLimit = offer.quest_limit;
}

WorldDataPtr MakeRecord(const DownloadWorld& offer) {
  auto world = std::make_shared<WorldData>();
  world->uniqueId = offer.id;
  world->name = Common::Managers::TranslationsManager::GetText(offer.title, offer.display_name);
  world->landscape = offer.landscape;
  if (!offer.textures.empty()) world->tilesetName = offer.textures[0];
  Describe(*world, offer);
  world->resources = true;
  world->resourcesPath = "shop";
  world->resourcesSubfolderPath = "/" + offer.id;
  return world;
}

/// Puts the files into a folder of its own. All of it is there then, or nothing.
void Unpack(const DownloadWorld& offer, std::string_view package) {
  auto world = MakeRecord(offer);
  world->resources = false;
  world->resourcesPath = world->resourcesSubfolderPath = "";
  world->isDownloaded = world->isDownloadFinished = true;
  engine::Store::Together([&] {
    WorldPackage::Unzip(package, world->GetPath());
    Common::Managers::Manager::Get<SavedWorldManager>().AddWorld(world);
  });
}
}  // namespace

bool DownloadWorld::HasTag(std::string_view tag) const {
  return std::ranges::count(Split(std::string_view(tags), ','), tag) > 0;
}

bool ShopWorlds::IsBought(const DownloadWorld& world) {
  return world.starting_world == 1 || PlayerWorlds::IsWorldBought(world.id);
}

void ShopWorlds::DownloadWorldForPlayer(const DownloadWorld& world, std::function<void()> ready) {
  auto& worlds = Get<SavedWorldManager>();
  if (!worlds.GetWorldById(world.id)) {
    auto record = MakeRecord(world);
    if (engine::Resources::List(record->GetResourcesPath(), ".txt").empty())
      return void(StartRoutine(Download(world, std::move(ready))));
    worlds.AddWorld(record);
  }
  ready();
}

engine::Routine ShopWorlds::Download(DownloadWorld world, std::function<void()> ready) {
  using namespace States;
  constexpr double DOWNLOAD_TIMEOUT = 30;  // real seconds without any news
  using engine::Clock::SinceStart;
  struct Arrival {
    bool isAnswered = false;
    std::optional<std::string> package;
    float progress = 0;
    double lastNews = SinceStart();
  };
  auto& screens = Get<Common::Managers::StateMachineManager>();
  screens.PushState<EmptyLoadingState>(
      std::make_shared<LoadingStartParameter>("downloading", "Downloading:"));
  co_await engine::NextFrame();
  auto arrival = std::make_shared<Arrival>();  // the answer may come when nobody waits any more
  engine::Guarded(
      [&] {
        WorldServer::get().Fetch(world.world_cdn,
                                 {.progress =
                                      [arrival](float progress) {
                                        arrival->progress = progress;
                                        arrival->lastNews = SinceStart();
                                      },
                                  .done =
                                      [arrival](std::optional<std::string> package) {
                                        arrival->package = std::move(package);
                                        arrival->isAnswered = true;
                                      }});
      },
      "The world can't be fetched");
  while (!arrival->isAnswered && SinceStart() < arrival->lastNews + DOWNLOAD_TIMEOUT) {
    screens.GetStateInstance<EmptyLoadingState>().UpdateProgressState(
        engine::Join(Common::Managers::TranslationsManager::GetText("loading.tag.downloading",
                                                                    "Downloading:"),
                     " ", engine::RoundToInt(100 * arrival->progress), " %"),
        arrival->progress);
    co_await engine::NextFrame();
  }
  const bool isHere = arrival->package && engine::Guarded([&] { Unpack(world, *arrival->package); },
                                                          "The world can't be unpacked");
  screens.PopState();
  if (isHere) {
    ready();
    co_return;
  }
  screens.PushState<GenericPopupTitleState>(
      GenericPopupStateStartParameter::OnInternetError({}, [this, world, ready] {
        Get<Common::Managers::StateMachineManager>().PopState();
        DownloadWorldForPlayer(world, ready);
      }));
}

void ShopWorlds::Init() {
  auto& model = ZantheCraftModelDownloader::get();
  model.parseWorlds = [this](const auto& worlds) {
    worlds_ = *Common::Utils::JSONHelper::Deserialize<std::vector<DownloadWorld>>(worlds);
    std::ranges::stable_sort(worlds_, {}, &DownloadWorld::sort_order);
    for (const auto& world : worlds_)
      if (auto own = Get<SavedWorldManager>().GetWorldById(world.id)) Describe(*own, world);
  };
  // The one that the game brings along is never older than the one it kept.
  model.ParseMain(engine::LoadText("Backup/zantheConfigurationBackup").value_or(""));
}
