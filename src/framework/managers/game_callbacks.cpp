#include "framework/managers/game_callbacks.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

namespace Common::Managers {

REGISTER_COMPONENT(GameCallbacksManager)
REGISTER_COMPONENT(AutoSavingManager)

namespace {
void SaveWorldSettings() {
  engine::Guarded([] { WorldSettingsSaver::get().SaveWorldSettings(); },
                  "The world's settings were not saved");
}
}  // namespace

void GameCallbacksManager::RegisterListener(IGameCallbacksListener& listener) {
  createdListeners_.push_back(listener);
}

void GameCallbacksManager::UnregisterObject(const IGameCallbacksListener& listener) {
  auto found = std::find_if(createdListeners_.begin(), createdListeners_.end(),
                            [&](const auto& one) { return one.Get() == &listener; });
  // Only emptied: a broadcast may be walking the list.
  if (found != createdListeners_.end()) *found = nullptr;
}

void GameCallbacksManager::DoForEveryObject(void (IGameCallbacksListener::*event)()) {
  for (std::size_t i = 0; i < createdListeners_.size(); ++i)
    if (IGameCallbacksListener* listener = createdListeners_[i])
      engine::Guarded([&] { (listener->*event)(); },
                      dynamic_cast<Component*>(listener)->GetType().fullName.c_str());
}

void GameCallbacksManager::GameplayStarted() {
  std::erase(createdListeners_, nullptr);
  DoForEveryObject(&IGameCallbacksListener::OnGameplayStarted);
  begun_ = true;
}
void GameCallbacksManager::Restart() {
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

void AutoSavingManager::Init() {
  engine::Store::BeforeWriting().Add(*this, [this] {
    if (Enabled()) Get<GameCallbacksManager>().KeepMoment();
  });
  nextFrequentSaveTime_ = engine::Clock::Time() + FREQUENT_SAVE_INTERVAL;
  nextInfrequentSaveTime_ = engine::Clock::Time() + INFREQUENT_SAVE_INTERVAL_AND;
}

void AutoSavingManager::OnFrame() {
  TellWhetherItIsSaved();
  double now = engine::Clock::Time();
  if (now <= nextFrequentSaveTime_ && now <= nextInfrequentSaveTime_) return;
  if (!States::IsPlaying()) return;
  auto& callbacks = Get<GameCallbacksManager>();
  if (now > nextFrequentSaveTime_) {
    nextFrequentSaveTime_ = now + FREQUENT_SAVE_INTERVAL;
    callbacks.FrequentSave();
    engine::Log::Info("Frequent autosave.");
  }
  if (now > nextInfrequentSaveTime_) {
    nextInfrequentSaveTime_ = now + INFREQUENT_SAVE_INTERVAL_AND;
    engine::Guarded([] { BlocksSaver::get().SaveWorld(); }, "The world was not saved");
    callbacks.InFrequentSave();
    engine::Log::Info("Infrequent autosave.");
  }
}

void AutoSavingManager::TellWhetherItIsSaved() {
  const bool failed = engine::Store::Refused();
  if (std::exchange(failed_, failed) || !failed || !Contains<ToastManager>()) return;
  Get<ToastManager>().ShowToast(
      TranslationsManager::GetText("worlds.notsaved.auto",
                                   "The game can't be saved: is there room left on the disk?"),
      6);
}

void AutoSavingManager::OnQuit() {
  // It may wait below a menu.
  if (!States::IsWorldOpen()) return;
  engine::Guarded([] { BlocksSaver::get().SaveWorldInstant(); }, "The world was not saved");
  Get<GameCallbacksManager>().FrequentSave();
}

}  // namespace Common::Managers
