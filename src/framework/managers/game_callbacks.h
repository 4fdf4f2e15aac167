// Autosave: tells the features that keep something when play begins and when to save.
#pragma once

#include <functional>

#include "framework/managers/manager.h"

namespace Common::Managers {

/// A role of components that restore or store a part of the game.
class IGameCallbacksListener {
 public:
  virtual ~IGameCallbacksListener() = default;
  virtual void OnGameSavedFrequent() {}
  virtual void OnGameSavedInfrequent() {}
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

  /// Stores the settings of the current world; set by the part of the game that keeps worlds.
  static std::function<void()> SaveWorldSettings;

  void Init() override {}

 private:
  void DoForEveryObject(void (IGameCallbacksListener::*event)());
  std::vector<engine::Ref<IGameCallbacksListener>> createdListeners_;
};

/// Saves now and then while the player is in the world, and at once when the game is closed there.
class AutoSavingManager : public Manager {
 public:
  static constexpr float FREQUENT_SAVE_INTERVAL = 120,
                         INFREQUENT_SAVE_INTERVAL_AND = 299;  // game s
  DESCRIBE(AutoSavingManager, Manager)

  static constexpr float infrequentSaveInterval() { return INFREQUENT_SAVE_INTERVAL_AND; }

  /// Store every changed chunk: spread over some time, or before the call returns. Set by the voxel
  /// engine.
  static std::function<void()> SaveWorld, SaveWorldInstant;

  void Init() override;
  void OnFrame() override;
  void OnQuit() override;

 private:
  /// The player learns once that the disk refuses.
  void TellWhetherItIsSaved();

  double nextFrequentSaveTime_ = 0, nextInfrequentSaveTime_ = 0;
  bool failed_ = false;  // the last time
};

}  // namespace Common::Managers
