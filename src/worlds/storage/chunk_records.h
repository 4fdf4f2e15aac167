// What is put into the land and remembered: it goes with its chunk, and comes back with it as it
// was. A kind of things, such as vehicles, is a module:
//
//   <object name="vehicles" parent="STManager"> <STModule/> </object> content/scenes/MainScene/
//   <object name="boat"> <STController prefabName="vehicles/boat" module="vehicles"/> ... </object>
//
// What else is to be remembered of a thing, a component of it says: see Remembered below. How a
// thing goes, whoever takes it away says:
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
  Unloaded,   // with its chunk: it comes back
  Taken,      // the player has it
  Destroyed,  // nobody has it any more
};

/// Role of a component in such a thing.
struct Remembered {
  virtual ~Remembered() = default;
  virtual void Remember(Common::Model::Settings& /*record*/) const {}
  /// The thing came back.
  virtual void Recall(const Common::Model::Settings& /*record*/) {}
  /// It goes right after this. A thing whose object is simply destroyed isn't told, and doesn't
  /// come back.
  virtual void OnLeave(Leaving) {}
  /// It doesn't go with its chunk now, such as a vehicle that the player drives.
  virtual bool Stays() const { return false; }
};

/// On such a thing: from its template, or added once it is to be remembered.
class STController : public engine::Component {
 public:
  std::string prefabName;  // the template's path in content/
  std::string module;      // that it joins by itself; empty for one that is told to
  DESCRIBE(STController, engine::Component, prefabName, module)
  REQUIRED(prefabName)

  const std::string& PrefabName() const { return prefabName; }
  Dunmarl::Index chunkIndex() const;
  void Leave(Leaving how);

  void OnCreated() override;

 private:
  friend STModule;
  engine::Ref<STModule> home_;
};

/// Keeps the things of one kind: those that are there, and the records of the others. Each world
/// has its own.
class STModule : public engine::Component {
 public:
  static constexpr const char *BASE_PREFS_KEY = "STModule_", *INDEX_X = "indexX",
                              *INDEX_Y = "indexY", *INDEX_Z = "indexZ", *NAME = "name",
                              *TRANSFORM = "transform";
  using Record = Common::Model::Settings;
  DESCRIBE(STModule, engine::Component)

  std::string PrefsKey() const { return BASE_PREFS_KEY + Owner().Name(); }
  /// Remembers the thing from now on, and takes it into the world's scene.
  void Register(STController& thing);
  /// Adds the record of a thing that comes with its chunk.
  void Freeze(const Record& record) { freezed_->push_back(record.ToSerializableSettings()); }

  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  /// Lets those come back whose land may not be there; the caller gives them another place.
  using Question = std::function<bool(const Record::SerializableSettings&)>;
  std::vector<engine::Object*> Return(const Question& isDue);
  /// One of those is remembered, and waits for its chunk.
  bool IsAway(const Question& isIt) const { return std::ranges::any_of(*freezed_, isIt); }
  /// Of those that are there, and of those that wait for their chunk.
  std::vector<Record::SerializableSettings> AllRecords() const;
  /// Takes that text out of the records of this module, in all worlds. Things that are there have
  /// let go of it before.
  void ForgetEverywhere(const std::string& text);
  /// The world is left: all things go, and the records stay with it.
  void DeleteAll();
  /// Hands all records to the world's.
  void SaveAll();
  /// For what comes out of the player's bag or goes into it: a world that is left unsaved must
  /// neither lose nor double it.
  void SaveNow();

  void OnCreated() override;

  static Record MakeRecord(const std::string& prefabName, engine::vec3 position,
                           engine::quat rotation, engine::vec3 scale);
  virtual Record Save(const STController& thing) const;
  /// Brings a thing back. None if there is no such template: the record stays then.
  virtual engine::Object* Spawn(const Record& record);

 private:
  using Records = std::vector<Record::SerializableSettings>;
  engine::Object& transformsParent();
  engine::Routine SpawnLater(Dunmarl::Index chunk);

  std::vector<engine::Ref<STController>> alive_;
  WorldRecord<Records> freezed_{""};
  engine::Ref<engine::Object> moduleSpawnedParent_;  // in the world's scene
};

/// Remembers the colour of each thing, too.
class STColorModule : public STModule {
 public:
  static constexpr const char* COLOR = "color";
  DESCRIBE(STColorModule, STModule)
  Record Save(const STController& thing) const override;
  engine::Object* Spawn(const Record& record) override;
};

/// Tells the modules, its children, of chunks and saves.
class STManager : public Common::Managers::Manager,
                  public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(STManager, Manager)
  /// None if there is no module of that name.
  STModule* Module(std::string_view name) const;

  void Init() override;
  void OnGameSavedFrequent() override;
  void OnMomentKept() override { OnGameSavedFrequent(); }
  void OnGameplayRestarted() override;

 private:
  std::vector<STModule*> modules() const { return Owner().GetAllInChildren<STModule>(); }
};
