#include "worlds/storage/world_data.h"

#include "common/scene/misc.h"
#include "worlds/vfs/file_webgl.h"

using Harrowfs::PersistentDataPath, Harrowfs::DataPath;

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
