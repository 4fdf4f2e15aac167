// Persistent objects in the land: each is stored when its chunk unloads, and spawned again when the
// chunk loads. Each kind of object, such as vehicles, has a module:
//
//   <object name="vehicles" parent="STManager"> <STModule/> </object> content/scenes/MainScene/
//   <object name="boat"> <STController prefabName="vehicles/boat" module="vehicles"/> ... </object>
//
// A component stores further state by implementing Remembered. Code that removes such an object
// says why:
//
//   boat.Get<STController>()->Leave(Leaving::Taken);
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/config/settings.h"
#include "framework/managers/game_callbacks.h"
#include "voxel/core/index.h"
#include "worlds/storage/world_record.h"

namespace Dunmarl {
class Chunk;
}

class STModule;

enum class Leaving {
  Unloaded,   // the object's chunk unloads; the object spawns again with the chunk
  Taken,      // the object goes into the player's inventory
  Destroyed,  // the object is gone for good
};

/// An interface for components that store state with their persistent object.
struct Remembered {
  virtual ~Remembered() = default;
  /// Writes the component's state into the object's record.
  virtual void Remember(Common::Model::Settings& /*record*/) const {}
  /// Called after the object has spawned again, with the record that Remember wrote.
  virtual void Recall(const Common::Model::Settings& /*record*/) {}
  /// Called just before STController::Leave removes the object, with the reason. An object that is
  /// destroyed directly gets no call, and doesn't spawn again.
  virtual void OnLeave(Leaving) {}
  /// Return true to keep the object when its chunk unloads, as for a vehicle that the player
  /// drives.
  virtual bool Stays() const { return false; }
};

/// Makes its object persistent. It is part of the template, or is added when the object is first to
/// be stored.
class STController : public engine::Component {
 public:
  std::string prefabName;  // the template's path in content/
  /// The name of the STModule to join at creation; empty if code calls STModule::Register.
  std::string module;
  DESCRIBE(STController, engine::Component, prefabName, module)
  REQUIRED(prefabName)

  const std::string& PrefabName() const { return prefabName; }
  Dunmarl::Index chunkIndex() const;
  /// Destroys the object after calling OnLeave on its Remembered components. With Leaving::Unloaded
  /// its record is kept, so that it spawns again; otherwise it is gone from the saved world at
  /// once.
  void Leave(Leaving how);

  void OnCreated() override;

 private:
  friend STModule;
  engine::Ref<STModule> home_;
};

/// Tracks the persistent objects of one kind: those that are spawned, and the records of those
/// whose chunks aren't loaded. Each world has its own records.
class STModule : public engine::Component {
 public:
  static constexpr const char *BASE_PREFS_KEY = "STModule_", *INDEX_X = "indexX",
                              *INDEX_Y = "indexY", *INDEX_Z = "indexZ", *NAME = "name",
                              *TRANSFORM = "transform";
  using Record = Common::Model::Settings;
  DESCRIBE(STModule, engine::Component)

  std::string PrefsKey() const { return BASE_PREFS_KEY + Owner().Name(); }
  /// Starts tracking the object, and moves it into the world's scene.
  void Register(STController& controller);
  /// Adds the record of an object that will spawn when its chunk loads.
  void Freeze(const Record& record) { freezed_->push_back(record.ToSerializableSettings()); }

  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  /// A predicate on an object's record.
  using Question = std::function<bool(const Record::SerializableSettings&)>;
  /// Spawns the waiting objects whose records match, even if their chunks aren't loaded. The caller
  /// must then move them to loaded land.
  std::vector<engine::Object*> Return(const Question& isDue);
  /// Whether an object whose record matches is waiting for its chunk.
  bool IsAway(const Question& isIt) const { return std::ranges::any_of(*freezed_, isIt); }
  /// Returns the records of all objects, spawned or waiting.
  std::vector<Record::SerializableSettings> AllRecords() const;
  /// Erases the string with the key `text` from the saved state of this module's objects, in all
  /// worlds. Spawned objects must have stopped writing that string before the call.
  void ForgetEverywhere(const std::string& text);
  /// Destroys all spawned objects when the world is left. The stored records stay.
  void DeleteAll();
  /// Writes the saved state of all this module's objects into the current world's WorldPlayerPrefs.
  void SaveAll();
  /// Saves this module's objects at once. Call it when an object leaves or enters the inventory, so
  /// that leaving the world unsaved neither loses nor duplicates that object.
  void SaveNow();

  void OnCreated() override;

  static Record MakeRecord(const std::string& prefabName, engine::vec3 position,
                           engine::quat rotation, engine::vec3 scale);
  virtual Record Save(const STController& controller) const;
  /// Spawns an object from its record. Returns null if its template doesn't exist; the record is
  /// then kept.
  virtual engine::Object* Spawn(const Record& record);

 private:
  using Records = std::vector<Record::SerializableSettings>;
  engine::Object& transformsParent();
  engine::Routine SpawnLater(Dunmarl::Index chunk);

  std::vector<engine::Ref<STController>> alive_;
  WorldRecord<Records> freezed_{""};
  /// The object in the world's scene that is the parent of all objects this module spawns.
  engine::Ref<engine::Object> moduleSpawnedParent_;
};

/// A module that also stores the colour of each object's material.
class STColorModule : public STModule {
 public:
  static constexpr const char* COLOR = "color";
  DESCRIBE(STColorModule, STModule)
  Record Save(const STController& controller) const override;
  engine::Object* Spawn(const Record& record) override;
};

/// Forwards chunk loading, chunk unloading and saving to the modules, which are its children.
class STManager : public Common::Managers::Manager,
                  public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(STManager, Manager)
  /// Returns the module whose object has this name, or null if there is none.
  STModule* Module(std::string_view name) const;
  /// Whether an object that was stored in this chunk, or in one beside it, is waiting to return.
  bool IsAnythingAwayNear(Dunmarl::Index chunk) const;

  void Init() override;
  void OnGameSavedFrequent() override;
  void OnMomentKept() override { OnGameSavedFrequent(); }
  void OnGameplayRestarted() override;

 private:
  std::vector<STModule*> modules() const { return Owner().GetAllInChildren<STModule>(); }
};
