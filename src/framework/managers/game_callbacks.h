// Notifies components when play begins and when to save.
#pragma once

#include "framework/managers/manager.h"

namespace Common::Managers {

/// The interface of components that restore or save a part of the game.
class IGameCallbacksListener {
 public:
  virtual ~IGameCallbacksListener() = default;
  virtual void OnGameSavedFrequent() {}
  virtual void OnGameSavedInfrequent() {}
  /// Called every few seconds of play, just before the store is written. Store what has changed, so
  /// that it survives a crash. State of the world goes into its records or an unsaved key
  /// (voxel/store/chunk_data_files.h), since the player can still leave the world unsaved.
  virtual void OnMomentKept() {}
  virtual void OnGameplayStarted() {}
  virtual void OnGameplayRestarted() {}
};

/// Tells the registered IGameCallbacksListeners when play starts and when to save, in the order
/// they registered in. One that throws is logged, and the others are still called.
class GameCallbacksManager : public Manager {
 public:
  DESCRIBE(GameCallbacksManager, Manager)

  /// Adds a listener, which must be a component. Registered twice, it is called twice.
  void RegisterListener(IGameCallbacksListener& listener);
  /// Removes one registration of the listener, if there is any.
  void UnregisterObject(const IGameCallbacksListener& listener);

  void GameplayStarted();
  void Restart();
  /// Calls OnGameSavedFrequent on all listeners, then saves the current world's settings.
  /// InFrequentSave does so with OnGameSavedInfrequent.
  void FrequentSave();
  void InFrequentSave();
  /// Calls OnMomentKept on all listeners, and stores the world's changed blocks and records so that
  /// they survive a crash. Does nothing before play begins or after the world is left.
  void KeepMoment();

  void Init() override {}

 private:
  void DoForEveryObject(void (IGameCallbacksListener::*event)());
  std::vector<engine::Ref<IGameCallbacksListener>> createdListeners_;
  bool begun_ = false;
};

}  // namespace Common::Managers
