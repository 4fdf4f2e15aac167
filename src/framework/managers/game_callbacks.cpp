/*
 * Passes the game's start, restart and save events on to a list of listeners, and has the world's
 * own savers run after the listeners. Each call is guarded by itself, so one failure doesn't keep
 * the rest from saving. `begun_` tells whether a world is in play, and only KeepMoment depends on
 * it.
 */
#include "framework/managers/game_callbacks.h"

#include <algorithm>

#include "engine/core/event.h"
#include "engine/core/log.h"
#include "ports/savers.h"

namespace Common::Managers {

REGISTER_COMPONENT(GameCallbacksManager)

namespace {
void SaveWorldSettings() {
  engine::Guarded([] { WorldSettingsSaver::get().SaveWorldSettings(); },
                  "The world's settings were not saved");
}
}  // namespace

// The listener must be a component because DoForEveryObject casts it to one, unchecked, to get its
// type's name for the log.
void GameCallbacksManager::RegisterListener(IGameCallbacksListener& listener) {
  createdListeners_.push_back(listener);
}

void GameCallbacksManager::UnregisterObject(const IGameCallbacksListener& listener) {
  auto found = std::find_if(createdListeners_.begin(), createdListeners_.end(),
                            [&](const auto& entry) { return entry.Get() == &listener; });
  // The entry is cleared instead of erased, since a broadcast may be iterating over the list.
  if (found != createdListeners_.end()) *found = nullptr;
}

void GameCallbacksManager::DoForEveryObject(void (IGameCallbacksListener::*event)()) {
  // The loop uses an index and rereads the size, because a callback may register a listener and so
  // reallocate the vector. The new listener is then called in the same broadcast.
  for (std::size_t i = 0; i < createdListeners_.size(); ++i)
    if (IGameCallbacksListener* listener = createdListeners_[i])
      engine::Guarded([&] { (listener->*event)(); },
                      dynamic_cast<Component*>(listener)->GetType().fullName.c_str());
}

void GameCallbacksManager::GameplayStarted() {
  // Drops the entries that UnregisterObject cleared. This shifts the others, so GameplayStarted
  // must not be called from within a broadcast.
  std::erase(createdListeners_, nullptr);
  DoForEveryObject(&IGameCallbacksListener::OnGameplayStarted);
  // Set after the broadcast, so a KeepMoment during it does nothing.
  begun_ = true;
}
void GameCallbacksManager::Restart() {
  // Cleared before the broadcast, so that from here on KeepMoment stores nothing until play starts
  // again.
  begun_ = false;
  DoForEveryObject(&IGameCallbacksListener::OnGameplayRestarted);
}
void GameCallbacksManager::FrequentSave() {
  DoForEveryObject(&IGameCallbacksListener::OnGameSavedFrequent);
  SaveWorldSettings();
}
void GameCallbacksManager::InFrequentSave() {
  DoForEveryObject(&IGameCallbacksListener::OnGameSavedInfrequent);
  SaveWorldSettings();
}

void GameCallbacksManager::KeepMoment() {
  if (!begun_) return;
  DoForEveryObject(&IGameCallbacksListener::OnMomentKept);
  engine::Guarded([] { BlocksSaver::get().KeepChanges(); }, "The land was not kept");
  engine::Guarded([] { WorldSettingsSaver::get().KeepChanges(); }, "The world was not kept");
}

}  // namespace Common::Managers
