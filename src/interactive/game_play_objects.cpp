/*
 * Keeps a record of a world's gatherable resources and locked doors, and turns it into pickups and
 * answers about doors. OnStart loads the record, filling the store from the world's file if it has
 * none yet, then sets the world's number, by which SpawnNpcs picks the characters. A gathered
 * pickup marks its entry and saves at once. The authors' functions change the same record in
 * memory only; the "objects" command follows them with SaveWorldObjects(true), which rewrites the
 * file and drops the stored copy.
 */
#include "interactive/game_play_objects.h"

#include "common/scene/camera_handle.h"
#include "engine/bodies/physics.h"
#include "engine/walkthrough/command.h"
#include "interactive/pickups.h"
#include "player/inventory/player_data.h"
#include "voxel/behaviours/door_trigger.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/vfs/file_webgl.h"

namespace FileWebGL = Harrowfs::FileWebGL;

REGISTER_COMPONENT(GamePlayObjectsController)

namespace {
std::string ObjectsFile() { return Dunmarl::ChunkDataFiles::WorldFolder + "/gameplayObjects"; }
}  // namespace

bool GamePlayDoorObject::Interact() const {
  return !locked || itemToUnlockId < 0 ||
         PlayerData::get().playerItems.GetResourcesCount(itemToUnlockId) > 0;
}

const GamePlayDoorObject* WorldObjectsData::GetDoorData(engine::vec3 position) const {
  // A door recorded at x = 9 is found from 9.05 but not from 9.2, so small rounding differences
  // don't lose a lock.
  for (const auto& door : doors)
    if (glm::distance(door.position, position) < 0.1f) return &door;
  return nullptr;
}

void GamePlayObjectsController::OnStart() {
  using Common::Managers::Manager;
  if (!Manager::Contains<SavedWorldManager>()) return;
  const WorldData& world = Manager::Get<SavedWorldManager>().GetCurrentWorld();
  LoadWorldObjects(world.uniqueId);
  // Must follow the load, which replaces the whole record, and precede SpawnNpcs, which reads the
  // number.
  objData_->worldId = world.ShippedNumber().value_or(-1);
  SpawnNpcs();
}

void GamePlayObjectsController::LoadWorldObjects(const std::string& worldId) {
  key_ = engine::Join(prefsKey, ".", worldId);
  // Once the store has a record, the file is ignored, so a changed file has no effect on a visited
  // world until that record is deleted.
  if (!engine::Store::Has(key_) && FileWebGL::Exists(ObjectsFile()))
    engine::Store::Set(key_, FileWebGL::ReadAllText(ObjectsFile()));
  objData_ = decltype(objData_)(key_, Common::Utils::RecordForm::OneLine);
  for (std::size_t i = 0; i < objData_->resources.size(); ++i) SpawnResource(i);
}

void GamePlayObjectsController::SpawnResource(std::size_t index) {
  const GamePlayObjectBase& resource = objData_->resources[index];
  if (resource.isGathered) return;
  Pickup pickup = ResourcePickup(resource.id);
  pickup.ignoreGravity = true;
  pickup.kind = PickupKind::Other;  // keeps LyingThings from storing it a second time
  // Wraps the pickup's own action. It captures the index and not a reference, because
  // CreateResource may make the vector move its elements; entries are only appended after loading,
  // so the index stays right.
  pickup.gather = [this, index, gather = std::move(pickup.gather)] {
    objData_->resources[index].isGathered = true;
    SaveWorldObjects(false);
    gather();
  };
  Pickups::Drop(std::move(pickup), resource.position, engine::vec3(0));
}

void GamePlayObjectsController::SpawnNpcs() {
  const int world = objData_->worldId;
  // A world beyond the end of the list, or with an empty entry, simply gets no characters.
  if (world >= 0 && world < std::ssize(npcPrefabGroups) && npcPrefabGroups[world])
    engine::Instantiate(*npcPrefabGroups[world], &Owner());
}

bool GamePlayObjectsController::MayOpen(engine::vec3 door) {
  const auto* lock = objData_->GetDoorData(door);
  // A door without an entry in the record opens for everyone.
  return !lock || lock->Interact();
}

void GamePlayObjectsController::SaveWorldObjects(bool forceToFile) {
  if (!forceToFile) return objData_.Save();
  FileWebGL::WriteAllText(ObjectsFile(), objData_.Text());
  engine::Store::Delete(key_);
}

// Editing by the world's authors

void GamePlayObjectsController::CreateResource(int id, engine::vec3 position) {
  RegisterSceneResource({.id = id, .position = position});
  // The new entry was appended, so it is the last one.
  SpawnResource(objData_->resources.size() - 1);
}

void GamePlayObjectsController::RegisterSceneResource(const GamePlayObjectBase& resource) {
  objData_->resources.push_back(resource);
}

void GamePlayObjectsController::AddDoorObject(const GamePlayDoorObject& door) {
  objData_->doors.push_back(door);
}

bool GamePlayObjectsController::TryToAddDoor(int itemToUnlockId) {
  const auto position = CheckForDoor();
  // One lock per door: GetDoorData returns the first match, so a second entry would have no
  // effect.
  if (!position || objData_->GetDoorData(*position)) return false;
  AddDoorObject({{.position = *position}, true, itemToUnlockId});
  return true;
}

bool GamePlayObjectsController::TryToRemoveDoor() {
  const auto position = CheckForDoor();
  const auto* lock = position ? objData_->GetDoorData(*position) : nullptr;
  auto& doors = objData_->doors;
  // `lock` points into the vector, so subtracting its start gives the index: 2 for the third door.
  // After the erase it may only be compared with null.
  if (lock) doors.erase(doors.begin() + (lock - doors.data()));
  return lock != nullptr;
}

std::optional<engine::vec3> GamePlayObjectsController::CheckForDoor() {
  constexpr float MaxDistance = 4;  // units from the camera within which a door is found
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return std::nullopt;
  const auto hit = engine::Physics::Ray(
      camera->Owner().Position(), camera->Owner().Forward(), MaxDistance,
      {engine::Layer::Everything, engine::Triggers::Included, engine::FindTagged("Player")});
  const auto* door = hit ? hit->object->GetInChildren<Dunmarl::DoorTrigger>() : nullptr;
  // Returns the position of the door's voxel, not the point that the ray hit, so a lock is found
  // again from any angle.
  return door ? std::optional(door->voxelInfo.Position()) : std::nullopt;
}

namespace {
const engine::Command editObjects(
    "objects",
    "edits the world's file of objects: put X Y Z RESOURCE, or lock RESOURCE and unlock for the "
    "door in sight",
    [](const engine::Words& words) -> std::string {
      auto* objects = engine::FindFirst<GamePlayObjectsController>();
      if (!objects) throw std::runtime_error("there is no world");
      // In "put 4 20 7 8" the words from 1 on are the position (4, 20, 7), and word 4 is the
      // resource 8.
      if (words[0] == "put")
        objects->CreateResource(static_cast<int>(words.Number(4)), words.Point(1));
      else if (words[0] != "lock" && words[0] != "unlock")
        throw std::runtime_error("objects can't " + words[0]);
      else if (!(words[0] == "lock" ? objects->TryToAddDoor(static_cast<int>(words.Number(1)))
                                    : objects->TryToRemoveDoor()))
        throw std::runtime_error("there is no door to " + words[0]);
      // Failed edits have thrown by now, so they never rewrite the file.
      objects->SaveWorldObjects(true);
      return "";
    });
}  // namespace
