/*
 * Saves the game on two timers, one for light, frequent saves and one that also writes the world's
 * blocks. OnFrame checks both timers while the player is playing, and OnQuit does a last save.
 * Separately, a hook on the store captures the current moment before each write, and each frame
 * checks whether the last write failed.
 */
#include "screens/play/auto_saving.h"

#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "framework/devtools/dev_fragment.h"
#include "ports/savers.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

namespace Common::Managers {

REGISTER_COMPONENT(AutoSavingManager)

namespace {
std::string AutoSaveState() { return Manager::Get<AutoSavingManager>().Enabled() ? "ON" : "OFF"; }
const States::DevButton autoSave{40, [] { return "Auto Save " + AutoSaveState(); },
                                 [] {
                                   auto& saving = Manager::Get<AutoSavingManager>();
                                   saving.SetEnabled(!saving.Enabled());
                                 },
                                 [] { return Manager::Contains<AutoSavingManager>(); },
                                 [] { return "AutoSave " + AutoSaveState(); }};
}  // namespace

void AutoSavingManager::Init() {
  // Runs just before the store writes, so that what reaches the disk belongs to a single moment.
  engine::Store::BeforeWriting().Add(*this, [this] {
    if (Enabled()) Get<GameCallbacksManager>().KeepMoment();
  });
  nextFrequentSaveTime_ = engine::Clock::Time() + FREQUENT_SAVE_INTERVAL;
  nextInfrequentSaveTime_ = engine::Clock::Time() + INFREQUENT_SAVE_INTERVAL_AND;
}

void AutoSavingManager::OnFrame() {
  WarnIfNotSaved();
  double now = engine::Clock::Time();
  if (now <= nextFrequentSaveTime_ && now <= nextInfrequentSaveTime_) return;
  // The timers aren't moved here, so an overdue save happens as soon as play resumes.
  if (!States::IsPlaying()) return;
  auto& callbacks = Get<GameCallbacksManager>();
  if (now > nextFrequentSaveTime_) {
    // Counted from now, not from the missed time: a save due at 120 but made at 150 is followed by
    // one at 270.
    nextFrequentSaveTime_ = now + FREQUENT_SAVE_INTERVAL;
    callbacks.FrequentSave();
    engine::Log::Info("Frequent autosave.");
  }
  if (now > nextInfrequentSaveTime_) {
    nextInfrequentSaveTime_ = now + INFREQUENT_SAVE_INTERVAL_AND;
    // Guarded so that the callbacks below still run if saving the blocks fails.
    engine::Guarded([] { BlocksSaver::get().SaveWorld(); }, "The world was not saved");
    callbacks.InFrequentSave();
    engine::Log::Info("Infrequent autosave.");
  }
}

void AutoSavingManager::WarnIfNotSaved() {
  const bool failed = engine::Store::LastWriteFailed();
  // The exchange stores the new state and yields the old one, so only a change from working to
  // failing gets through. For failed, failed, fine, failed, the player is warned at the first and
  // the fourth.
  if (std::exchange(failed_, failed) || !failed || !Contains<ToastManager>()) return;
  Get<ToastManager>().ShowToast(
      TranslationsManager::GetText("worlds.notsaved.auto",
                                   "The game can't be saved: is there room left on the disk?"),
      6);
}

void AutoSavingManager::OnQuit() {
  // The world must also be saved while a menu covers it.
  if (!States::IsWorldOpen()) return;
  // A failure here must not prevent the save that follows.
  engine::Guarded([] { BlocksSaver::get().SaveWorldInstant(); }, "The world was not saved");
  Get<GameCallbacksManager>().FrequentSave();
}

}  // namespace Common::Managers
