// Things that stay where they are put, such as boats: they go with their chunk and come back with
// it.
//
//   <object name="Boat"> <SaveTransform prefabName="vehicles/boat"/> ... </object>
#pragma once

#include "common/core/ordered_map.h"
#include "framework/managers/game_callbacks.h"
#include "ports/placed_objects.h"
#include "worlds/storage/world_record.h"

namespace Dunmarl {
class Chunk;
}

/// Belongs on the top of each such template.
class SaveTransform : public engine::Component {
 public:
  std::string prefabName;  // the template's path in content/
  DESCRIBE(SaveTransform, engine::Component, prefabName)
  REQUIRED(prefabName)

  int id = 0;         // in its world
  std::string chunk;  // under which its record is filed

  /// Takes the thing out of its world for good. One that is only destroyed comes back.
  void Despawn();
};

/// Files a record of each thing under its chunk, among the settings of the loaded world.
class SaveTransformsManager : public Common::Managers::Manager,
                              public Common::Managers::IGameCallbacksListener,
                              public Dunmarl::PlacedObjects {
 public:
  static constexpr const char* TRANSFORMS_KEY = "transforms";
  DESCRIBE(SaveTransformsManager, Manager)

  /// Takes a new object over, if it has a SaveTransform, and stores it at once.
  void RegisterTransform(engine::Object& object) override;
  /// Destroys a thing and its record.
  void RemoveTranform(SaveTransform& thing);
  /// All things go, and keep their records.
  void DespawnAll();

  void Init() override;
  void OnGameSavedFrequent() override { SaveToPrefs(); }
  void OnGameplayStarted() override { DespawnAll(); }
  void OnGameplayRestarted() override { DespawnAll(); }

 private:
  struct TransformIndividualData {
    int prefabId = 0;
    std::string prefabName;
    engine::vec3 prefabPosition{0};
    engine::quat prefabRotation = engine::NoTurn;
    DESCRIBE(TransformIndividualData, void, prefabId, prefabName, prefabPosition, prefabRotation)
  };
  struct TransformsData {
    template <class T>
    using Table = Common::Utils::OrderedMap<std::string, T>;
    int lastId = 0;
    Table<Table<TransformIndividualData>> transforms;  // by chunk, then by id
    DESCRIBE(TransformsData, void, lastId, transforms)
  };

  void SaveToPrefs();
  /// Brings a thing's record up to date. Where no chunk is loaded, the old one stays.
  void File(SaveTransform& thing);
  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  engine::Routine SpawnLater(TransformIndividualData record);
  std::vector<SaveTransform*> Things() const;

  WorldRecord<TransformsData> record_{TRANSFORMS_KEY};
};
