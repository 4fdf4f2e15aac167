/*
 * Fills in a world's record from its shop entry, and derives its number, paths and thumbnail from
 * the record's fields. Paths are built anew at each call, so changing `resources` or `uniqueId`
 * changes what later calls return.
 */
#include "worlds/storage/world_data.h"

#include "common/core/conversions.h"
#include "common/scene/misc.h"
#include "worlds/shop/shop_worlds.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/vfs/file_webgl.h"

using Harrowfs::PersistentDataPath, Harrowfs::DataPath;

std::optional<int> WorldData::ShippedNumber() const {
  // If the base id were "World", then "World" would give 0, "World2" would give 2, and an id with
  // another beginning none.
  const std::string_view base = SavedWorldManager::BASE_WORLD_ID;
  if (!uniqueId.starts_with(base)) return std::nullopt;
  return uniqueId == base ? 0 : ToNumber<int>(uniqueId.substr(base.size()));
}

void WorldData::SetAsDownloaded(const DownloadWorld& world) {
  // `isDownloadFinished` is left as it is, so on a new record CheckDownloadStatus returns false
  // from here until that flag is set.
  isDownloaded = isPaymentNeeded = true;
  cost = world.price;
  startPosition = world.GetStartVector();
  // A yaw counts only together with a position; without one it is dropped.
  startRot = startPosition ? std::optional(world.start_rot) : std::nullopt;
  animals = world.animals;
  recepies = world.recepies;
  questLimit = world.quest_limit;
  titleId = world.title;
  descriptionId = world.description;
  serverTime = ToLong(world.timestamp, 0);
  sortOrder = world.sort_order;
}

std::string WorldData::GetPath() const {
  return resources ? DataPath + "/Resources/" + GetResourcesPath()
                   : PersistentDataPath + "/Worlds/" + uniqueId;
}

std::string WorldData::GetResourcesPath() const {
  return "PregeneratedWorld_" + resourcesPath + resourcesSubfolderPath;
}

std::string WorldData::GetImagePath() const {
  return PersistentDataPath + "/WorldsScreenshots_" + uniqueId + ".png";
}

std::shared_ptr<engine::Sprite> WorldData::GetThumbnailImage() const {
  auto texture = Common::Utils::Misc::LoadPNG(GetImagePath());
  return texture ? std::make_shared<engine::Sprite>(texture) : nullptr;
}
