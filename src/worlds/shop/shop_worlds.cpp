/*
 * Keeps the shop's catalogue of worlds and brings a chosen world into the player's list. Init
 * gives the product model a callback that passes the entries to ParseAndDownloadable, which sorts
 * them and refreshes the records of worlds already in the list. DownloadWorldForPlayer calls
 * `ready` at once if the world is listed or its folder comes with the game. Otherwise it starts
 * the Download routine, which fetches and unpacks the package and then calls `ready`, or shows a
 * popup from which the player can try again.
 */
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
/// Copies the settings that the land is generated from. Don't call it for a world that the player
/// has entered, as its land would change.
void CopyLandSettings(WorldData& world, const DownloadWorld& offer) {
  world.name = offer.Title();
  world.landscape = offer.landscape;
  world.terrainName = offer.terrain_generator_file;
  // Only the first texture counts. An offer without textures leaves the world's tileset as it is.
  if (!offer.textures.empty()) world.tilesetName = offer.textures[0];
}

// Makes the record of a world whose files lie in the game's resources: for the id "castle" the two
// paths are "shop" and "/castle". Unpack resets these fields for a world that comes as a package.
WorldDataPtr CreateDownloadedWorld(const DownloadWorld& offer) {
  auto world = std::make_shared<WorldData>();
  world->uniqueId = offer.id;
  CopyLandSettings(*world, offer);
  world->SetAsDownloaded(offer);
  world->isDownloadFinished = true;  // worlds are listed only after their download
  world->resources = true;
  world->resourcesPath = "shop";
  world->resourcesSubfolderPath = "/" + offer.id;
  return world;
}

/// Unpacks a downloaded world and adds it to the player's list. If that fails, nothing is stored.
void Unpack(const DownloadWorld& offer, std::string_view package) {
  auto world = CreateDownloadedWorld(offer);
  world->resources = false;
  world->resourcesPath = world->resourcesSubfolderPath = "";
  engine::Store::Transaction([&] {
    WorldPackage::Unzip(package, world->GetPath());
    Common::Managers::Manager::Get<SavedWorldManager>().AddDownloadedWorld(world);
  });
}
}  // namespace

bool DownloadWorld::HasTag(std::string_view tag) const {
  // Whole tags are compared, so "new,popular" has the tag "new", but "newest" hasn't.
  return std::ranges::count(Split(std::string_view(tags), ','), tag) > 0;
}

std::optional<engine::vec3> DownloadWorld::GetStartVector() const {
  std::string numbers = start_pos;
  // "10,64,-5" becomes "10 64 -5". The three numbers are then written from `position.x` onwards,
  // which relies on x, y and z lying next to each other in this order.
  std::ranges::replace(numbers, ',', ' ');
  engine::vec3 position;
  return engine::ReadNumbers(numbers, &position.x, 3) ? std::optional(position) : std::nullopt;
}

std::string DownloadWorld::Title() const {
  using Common::Managers::TranslationsManager;
  return TranslationsManager::GetText(
      title, display_name.empty() ? TranslationsManager::GetText("shop.title.empty", "World")
                                  : display_name);
}

std::string DownloadWorld::Description() const {
  using Common::Managers::TranslationsManager;
  return TranslationsManager::GetText(
      description, text.empty() ? TranslationsManager::GetText("shop.description.empty",
                                                               "Start your adventure here!")
                                : text);
}

bool ShopWorlds::IsBought(const DownloadWorld& world) {
  // The starting world needs no entry among the purchases.
  return world.isStartingWorld() || PlayerWorlds::IsWorldBought(world.id);
}

void ShopWorlds::DownloadWorldForPlayer(const DownloadWorld& world, std::function<void()> ready) {
  auto& worlds = Get<SavedWorldManager>();
  if (!worlds.GetWorldById(world.id)) {
    auto record = CreateDownloadedWorld(world);
    // A .txt file in the world's resource folder is the sign that the world comes with the game.
    // If there is none, the routine takes over `ready` and this function returns before the world
    // is there.
    if (engine::Resources::List(record->GetResourcesPath(), ".txt").empty())
      return void(StartRoutine(Download(world, std::move(ready))));
    worlds.AddDownloadedWorld(record);
  }
  // Here `ready` runs before the function returns, so callers must cope with both an immediate and
  // a late call.
  ready();
}

// The parameters are taken by value because the routine goes on after its caller has returned,
// when references could dangle.
engine::Routine ShopWorlds::Download(DownloadWorld world, std::function<void()> ready) {
  using namespace States;
  // A download is given up after this many seconds of real time without progress.
  constexpr double DOWNLOAD_TIMEOUT = 30;
  using engine::Clock::SinceStart;
  // An answer without a `package` means that the download failed. `lastProgressTime` starts with
  // the current time, so the timeout also covers a server that never reports progress.
  struct DownloadStatus {
    bool isAnswered = false;
    std::optional<std::string> package;
    float progress = 0;
    double lastProgressTime = SinceStart();
  };
  auto& screens = Get<Common::Managers::StateMachineManager>();
  screens.PushState<EmptyLoadingState>(
      std::make_shared<LoadingStartParameter>("downloading", "Downloading:"));
  co_await engine::NextFrame();
  // The callbacks below may run after the timeout, so they share the ownership of this status.
  auto download = std::make_shared<DownloadStatus>();
  engine::Guarded(
      [&] {
        WorldServer::get().Fetch(world.world_cdn,
                                 {.progress =
                                      [download](float progress) {
                                        download->progress = progress;
                                        download->lastProgressTime = SinceStart();
                                      },
                                  .done =
                                      [download](std::optional<std::string> package) {
                                        download->package = std::move(package);
                                        download->isAnswered = true;
                                      }});
      },
      "The world can't be fetched");
  // Each report of progress extends the wait: after one at second 12 the routine gives up at
  // second 42, not at second 30.
  while (!download->isAnswered && SinceStart() < download->lastProgressTime + DOWNLOAD_TIMEOUT) {
    // A progress of 0.256 is shown as 26 %.
    screens.GetStateInstance<EmptyLoadingState>().UpdateProgressState(
        engine::Join(Common::Managers::TranslationsManager::GetText("loading.tag.downloading",
                                                                    "Downloading:"),
                     " ", engine::RoundToInt(100 * download->progress), " %"),
        download->progress);
    co_await engine::NextFrame();
  }
  // A timeout, a failed download and a package that can't be unpacked all make this false and end
  // in the same popup. A package that arrives after this point is ignored.
  const bool isReady =
      download->package &&
      engine::Guarded([&] { Unpack(world, *download->package); }, "The world can't be unpacked");
  // The loading screen has to go first, as both `ready` and the popup change the stack of screens
  // themselves.
  screens.PopState();
  if (isReady) {
    ready();
    co_return;
  }
  // Trying again closes the popup and starts over, so another failure leads back here. `ready` is
  // copied into the handler, which outlives this routine.
  screens.PushState<GenericPopupTitleState>(
      GenericPopupStateStartParameter::OnInternetError({}, [this, world, ready] {
        Get<Common::Managers::StateMachineManager>().PopState();
        DownloadWorldForPlayer(world, ready);
      }));
}

void ShopWorlds::ParseAndDownloadable(std::vector<DownloadWorld> entries) {
  worlds_ = std::move(entries);
  // Entries with the same `sort_order` stay in the order of the catalogue.
  std::ranges::stable_sort(worlds_, {}, &DownloadWorld::sort_order);
  for (DownloadWorld& entry : worlds_) {
    // The player's list keeps the starting world under this fixed id, so the id must be replaced
    // before the lookup below.
    if (entry.isStartingWorld()) entry.id = SavedWorldManager::BASE_WORLD_ID;
    const auto record = Get<SavedWorldManager>().GetWorldById(entry.id);
    if (!record) continue;
    if (record->resources) CopyLandSettings(*record, entry);
    record->SetAsDownloaded(entry);
    record->isDownloadFinished = true;
  }
}

void ShopWorlds::Init() {
  auto& model = ZantheCraftModelDownloader::get();
  // The callback has to be set before ParseMain runs, because the catalogue's worlds arrive
  // through it.
  model.parseWorlds = [this](const auto& worlds) {
    ParseAndDownloadable(
        *Common::Utils::JSONHelper::Deserialize<std::vector<DownloadWorld>>(worlds));
  };
  // The game ships with a copy of the catalogue that is never older than a stored one.
  model.ParseMain(engine::LoadText("Backup/zantheConfigurationBackup").value_or(""));
}
