// Tells the features that keep something when play begins and when to save.
#pragma once

#include "framework/managers/manager.h"

namespace Common::Managers {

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

}  // namespace Common::Managers
