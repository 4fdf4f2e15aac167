// What the makers of a world put into it beside its blocks: resources that lie there once, and
// doors that open to who has the right thing. A world that came with the game brings a file
// "gameplayObjects" in its folder:
//
//   {"resources": [{"id": 8, "position": {"x": 4, "y": 20, "z": 7}}],
//    "doors": [{"position": {"x": 9, "y": 18, "z": 2}, "itemToUnlockId": 8}]}
//
// From then on the file belongs to the player's world, and knows what was gathered.
//
// A group of characters can belong to a world, too: a template, whose AdventurePeople finds a place
// for each of them.
#pragma once

#include <vector>

#include "common/core/stored_record.h"
#include "engine/core/object.h"
#include "engine/core/template.h"
#include "ports/door_guard.h"

struct GamePlayObjectBase {
  int id = 0;  // the resource
  engine::vec3 position{0};
  bool isGathered = false;
  DESCRIBE(GamePlayObjectBase, void, id, position, isGathered)
};

struct GamePlayDoorObject {
  engine::vec3 position{0};
  bool locked = true;
  int itemToUnlockId = -1;  // a resource that opens it, and stays with the player; below 0: none
  DESCRIBE(GamePlayDoorObject, void, position, locked, itemToUnlockId)

  bool Interact() const;
};

struct WorldObjectsData {
  std::vector<GamePlayObjectBase> resources;
  std::vector<GamePlayDoorObject> doors;
  DESCRIBE(WorldObjectsData, void, resources, doors)
};

/// In the world's scene: lays out what was not gathered yet, and guards the doors.
class GamePlayObjectsController : public engine::Component, public DoorGuard {
 public:
  /// Characters who belong to a world, by its place in the player's list.
  std::vector<std::shared_ptr<engine::Template>> npcPrefabGroups;
  DESCRIBE(GamePlayObjectsController, engine::Component, npcPrefabGroups)

  bool MayOpen(engine::vec3 door) override;
  void OnStart() override;

 private:
  void SpawnNpcs();
  /// The files in the folders of worlds.
  struct WorldFiles : Common::Utils::GameRecords {
    static std::string Read(const std::string& file);
    static void Write(const std::string& file, const std::string& text);
  };
  Common::Utils::StoredRecord<WorldObjectsData, WorldFiles> objects_{""};
};
