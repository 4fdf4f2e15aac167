#include "interactive/game_play_objects.h"

#include "common/core/stored_record.h"
#include "interactive/pickups.h"
#include "player/inventory/player_data.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/vfs/file_webgl.h"

namespace FileWebGL = Harrowfs::FileWebGL;

REGISTER_COMPONENT(GamePlayObjectsController)

bool GamePlayDoorObject::Interact() const {
  return !locked || itemToUnlockId < 0 ||
         PlayerData::get().playerItems.GetResourcesCount(itemToUnlockId) > 0;
}

std::string GamePlayObjectsController::WorldFiles::Read(const std::string& file) {
  return FileWebGL::Exists(file) ? FileWebGL::ReadAllText(file) : "";
}
void GamePlayObjectsController::WorldFiles::Write(const std::string& file,
                                                  const std::string& text) {
  FileWebGL::WriteAllText(file, text);
}

void GamePlayObjectsController::OnStart() {
  objects_ = decltype(objects_)(Dunmarl::ChunkDataFiles::WorldFolder + "/gameplayObjects");
  for (std::size_t i = 0; i < objects_->resources.size(); ++i) {
    const auto& resource = objects_->resources[i];
    if (resource.isGathered) continue;
    Pickup pickup = ResourcePickup(resource.id);
    pickup.hangs = true;
    pickup.kind = PickupKind::Other;  // the file remembers it
    pickup.gather = [this, i, gather = std::move(pickup.gather)] {
      objects_->resources[i].isGathered = true;
      objects_.Save();
      gather();
    };
    Pickups::Drop(std::move(pickup), resource.position, engine::vec3(0));
  }
  SpawnNpcs();
}

void GamePlayObjectsController::SpawnNpcs() {
  using Common::Managers::Manager;
  if (npcPrefabGroups.empty() || !Manager::Contains<SavedWorldManager>()) return;
  const auto world = std::size_t(Manager::Get<SavedWorldManager>().currentWorldDataIndex());
  if (world < npcPrefabGroups.size() && npcPrefabGroups[world])
    engine::Instantiate(*npcPrefabGroups[world], &Owner());
}

bool GamePlayObjectsController::MayOpen(engine::vec3 door) {
  for (const auto& known : objects_->doors)
    if (glm::distance(known.position, door) < 0.1f) return known.Interact();
  return true;
}
