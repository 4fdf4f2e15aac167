// What a world's authors placed in it besides blocks: resources that can be gathered once, and
// doors that open for a player who carries the right resource. They stand in the file
// "gameplayObjects" of the world's folder:
//
//   {"resources": [{"id": 8, "position": {"x": 4, "y": 20, "z": 7}}],
//    "doors": [{"position": {"x": 9, "y": 18, "z": 2}, "itemToUnlockId": 8}]}
//
// The file is read at the first visit. From then on a copy in the store records what was gathered.
// Authors edit the file with the walkthrough command "objects".
#pragma once

#include <optional>
#include <vector>

#include "common/core/stored_record.h"
#include "engine/core/object.h"
#include "engine/core/template.h"
#include "ports/door_guard.h"

/// A resource that lies in the world until it is gathered.
struct GamePlayObjectBase {
  int id = 0;  // the resource's id
  engine::vec3 position{0};
  bool isGathered = false;
  DESCRIBE(GamePlayObjectBase, void, id, position, isGathered)
};

struct GamePlayDoorObject : GamePlayObjectBase {
  bool locked = true;
  int itemToUnlockId = -1;  // the resource that is its key, and isn't used up; below 0: needs none
  DESCRIBE(GamePlayDoorObject, GamePlayObjectBase, locked, itemToUnlockId)

  /// Whether the player may open the door now. It only checks, and changes nothing.
  bool Interact() const;
};

struct WorldObjectsData {
  int worldId = 0;  // which built-in world this is (WorldData::ShippedNumber); -1 for any other
  std::vector<GamePlayObjectBase> resources;
  std::vector<GamePlayDoorObject> doors;
  DESCRIBE(WorldObjectsData, void, worldId, resources, doors)

  /// The first door within 0.1 units of the position, or null.
  const GamePlayDoorObject* GetDoorData(engine::vec3 position) const;
};

/// Spawns the world's resources and characters when its scene starts, and guards its doors.
class GamePlayObjectsController : public engine::Component, public DoorGuard {
 public:
  /// The prefix of the store key for a world's objects; a full stop and the world's id follow.
  static constexpr const char* prefsKey = "gatheredObjects";

  /// A template with the characters of each of the game's own worlds, by WorldData::ShippedNumber.
  std::vector<std::shared_ptr<engine::Template>> npcPrefabGroups;
  DESCRIBE(GamePlayObjectsController, engine::Component, npcPrefabGroups)

  bool MayOpen(engine::vec3 door) override;
  void OnStart() override;

  /// Saves the state of the world's resources and doors. With `forceToFile` it overwrites the
  /// world's objects file instead and deletes the saved state, so that the next visit begins with
  /// that file.
  void SaveWorldObjects(bool forceToFile);

  /// Adds a resource to the world's objects and spawns its pickup. Call SaveWorldObjects to keep
  /// it.
  void CreateResource(int id, engine::vec3 position);
  /// Adds a resource to the world's objects without spawning it. After SaveWorldObjects, its pickup
  /// appears at the next visit.
  void RegisterSceneResource(const GamePlayObjectBase& resource);
  void AddDoorObject(const GamePlayDoorObject& door);
  /// Locks the door that the camera looks at; the resource `itemToUnlockId` is its key, and below 0
  /// it needs none. Returns false if there is no door, or it has a lock already.
  bool TryToAddDoor(int itemToUnlockId = -1);
  /// Takes the lock from the door that the camera looks at. False if there is no such lock.
  bool TryToRemoveDoor();
  /// The position of the door that the camera looks at from at most 4 units away; nothing if there
  /// is none.
  static std::optional<engine::vec3> CheckForDoor();

 private:
  void LoadWorldObjects(const std::string& worldId);
  void SpawnResource(std::size_t index);
  void SpawnNpcs();

  std::string key_;
  Common::Utils::StoredRecord<WorldObjectsData> objData_{""};
};
