// Autosave: tells the features that keep something when play begins and when to save.
#pragma once

#include "common/core/port.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Whoever keeps the blocks of the world.
struct BlocksSaver : Port<BlocksSaver> {
  virtual ~BlocksSaver() = default;
  /// Hands what changed to the store. The world can still be left unsaved.
  virtual void KeepChanges() {}
  /// Stores every changed chunk, spread over some time.
  virtual void SaveWorld() {}
  /// The same before the call returns.
  virtual void SaveWorldInstant() {}
};
/// Whoever keeps what features remember of the world.
struct WorldSettingsSaver : Port<WorldSettingsSaver> {
  virtual ~WorldSettingsSaver() = default;
  /// As with the blocks.
  virtual void KeepChanges() {}
  virtual void SaveWorldSettings() {}
};

/// A role of components that restore or store a part of the game.
class IGameCallbacksListener {
 public:
  virtual ~IGameCallbacksListener() = default;
  virtual void OnGameSavedFrequent() {}
  virtual void OnGameSavedInfrequent() {}
  /// Every few seconds of play, when the store is about to write: hand over what changed, so that a
  /// killed game finds it. Where it belongs to the world, its records or an unsaved key take it
  /// (voxel/store/chunk_data_files.h): the world can still be left unsaved.
  virtual void OnMomentKept() {}
  virtual void OnGameplayStarted() {}
  virtual void OnGameplayRestarted() {}
};

/// Calls all listeners in the order they registered in. One that fails is logged, and the others
/// are still called; one that is destroyed drops out.
class GameCallbacksManager : public Manager {
 public:
  DESCRIBE(GameCallbacksManager, Manager)

  /// The listener must be a component. Registered twice, it is called twice.
  void RegisterListener(IGameCallbacksListener& listener);
  /// Takes back one registration, if there is any.
  void UnregisterObject(const IGameCallbacksListener& listener);

  void GameplayStarted();
  void Restart();
  /// Both saves end by storing the settings of the current world.
  void FrequentSave();
  void InFrequentSave();
  /// Hands the game to the store as it is in this moment, from when play has begun until the world
  /// is left.
  void KeepMoment();

  void Init() override {}

 private:
  void DoForEveryObject(void (IGameCallbacksListener::*event)());
  std::vector<engine::Ref<IGameCallbacksListener>> createdListeners_;
  bool begun_ = false;
};

/// Saves now and then while the player is in the world, and at once when the game is closed there.
/// What a killed game finds is newer: land, bag, purse and quests as they were at the store's last
/// writing, all of the same moment.
class AutoSavingManager : public Manager {
 public:
  static constexpr float FREQUENT_SAVE_INTERVAL = 120,
                         INFREQUENT_SAVE_INTERVAL_AND = 299;  // game s
  DESCRIBE(AutoSavingManager, Manager)

  static constexpr float infrequentSaveInterval() { return INFREQUENT_SAVE_INTERVAL_AND; }

  void Init() override;
  void OnFrame() override;
  void OnQuit() override;
  /// The player was given something: if it can't be kept, he is told so again.
  void TellAgain() { failed_ = false; }

 private:
  /// The player learns once that the disk refuses.
  void TellWhetherItIsSaved();

  double nextFrequentSaveTime_ = 0, nextInfrequentSaveTime_ = 0;
  bool failed_ = false;  // the last time
};

}  // namespace Common::Managers
