/*
 * Decides at a moment of rest whether a reminder about fishing is due, and shows it with a button
 * that leads back. WantsToOpen checks its own conditions first and asks the module last, because a
 * true answer there is stored as a reminder shown. StartState then fills in the configured words
 * and makes the button pop the state.
 */
#include "framework/config/model_manager.h"
#include "framework/config/translate_text.h"
#include "framework/managers/total_playtime_manager.h"
#include "framework/states/pellmor_ui_state.h"
#include "minigames/fishing/fishing_manager.h"
#include "minigames/fishing/fishing_module.h"
#include "screens/play/visits.h"

namespace States {

using Common::Managers::Manager;

class FishingReminderStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton;
  engine::Ref<TranslateText> words;
  DESCRIBE(FishingReminderStateConnector, UIConnector, returnButton, words)
  REQUIRED(returnButton, words)
};

/// Reminds an idle player that other lakes have other fish, once the fishing tutorial is finished.
/// It is shown at most once a session.
class FishingReminderState : public PellmorUIState<FishingReminderStateConnector>, public Visitor {
 public:
  DESCRIBE(FishingReminderState, PellmorUIState<FishingReminderStateConnector>)

  bool hasBackground() const override { return false; }
  engine::Button* WayOut() const override { return connector()->returnButton; }

  void StartState(const StartParameterPtr& parameter) override {
    PellmorScreen::StartState(parameter);
    connector()->returnButton->clicked.Add(
        *this, [] { Manager::Get<Common::Managers::StateMachineManager>().PopState(); });
    const auto& rules = Gameplay::ModelManager::Of<Common::Managers::FishingModule>();
    connector()->words->defaultText = rules.FishingReminder();
    connector()->words->ForceRefresh();
  }

  bool WantsToOpen(Moment moment) override {
    // Contains comes before Get further down, since there may be no fishing manager.
    if (moment != Moment::Rest || shown_ || !Manager::Contains<FishingManager>()) return false;
    auto& rules = Gameplay::ModelManager::Of<Common::Managers::FishingModule>();
    if (!rules.IsFishingEnabled() || !Manager::Get<FishingManager>().isTutorialFinished())
      return false;
    const int played = Common::Managers::TotalPlaytimeManager::GetTotalPlaytime();
    // The assignment is intended. A false answer leaves shown_ false, so a later moment of rest
    // can ask again; a true one stops further questions to the module.
    return shown_ = rules.HasToShowFishingReminder(played);
  }

 private:
  bool shown_ = false;
};

REGISTER_COMPONENT(FishingReminderStateConnector)
REGISTER_COMPONENT(FishingReminderState)

}  // namespace States
