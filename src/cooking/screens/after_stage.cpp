/*
 * Fills the results screen from the finished wave and holds its button back for a moment. Whether
 * the goal was reached and whether all customers were happy give three outcomes, which choose both
 * the panel and the sound. The button leads on to the screen before the next day.
 */
#include "cooking/screens/after_stage.h"

#include "common/scene/any_press.h"
#include "cooking/screens/before_stage.h"
#include "cooking/work_controller.h"
#include "engine/core/log.h"
#include "framework/audio/mixers_manager.h"

namespace States {

REGISTER_COMPONENT(CookingAfterStageStateConnector)
REGISTER_COMPONENT(CookingAfterStageState)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;

void CookingAfterStageState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  const auto& kitchen = Cooking::WorkController::Current();
  const Cooking::Wave& wave = *kitchen.wave;
  const bool won = wave.GoalReached();
  auto& view = *connector();
  view.okButton->clicked.Add(*this, [this] { OnContinue(); });
  view.StartRoutine(UnlockOkButtonSoon());
  // If the time limit was not exceeded, the heading says that the guests have gone. The text must
  // be replaced before FillIn puts the day into its {0}.
  if (wave.timer <= wave.timeLimit) {
    view.day->translationKey = "cooking.all.guests.gone";
    view.day->defaultText = "Day {0}: all guests have gone home";
  }
  FillIn(*view.day, std::to_string(kitchen.workData.wave()));
  FillIn(*view.guests, engine::Join(wave.happyCustomers, "/", wave.customers.size()));
  view.newLevel->Owner().SetActive(wave.newLevel > 0);
  FillIn(*view.newLevel, std::to_string(wave.newLevel));
  view.todaysGoal->text = std::to_string(wave.bonusGoal.moneyRequired);
  view.goalCompletedGO->SetActive(won);
  // Exactly one of the three panels shows. With 5 of 5 customers happy but too little money, it is
  // `allHappy`; with 4 of 5, `goalFailedGO`. A won day shows `goalCompletedGO` in either case.
  const bool allHappy = wave.happyCustomers >= std::ssize(wave.customers);
  view.goalFailedGO->SetActive(!won && !allHappy);
  view.allHappy->SetActive(!won && allHappy);
  view.confetti->SetActive(won);
  view.earnings->Animate(0, wave.moneyCollected);
  view.goalBonusGold->text = std::to_string(won ? wave.bonusGoal.bonusMoney : 0);
  view.goalBonusPrestige->text = engine::Join(won ? wave.bonusGoal.bonusPrestige : 0);
  MixersManager::Play(won        ? GameSound::DANCE_CHEER
                      : allHappy ? GameSound::DANCE_GOOD
                                 : GameSound::DANCE_WRONG);
  Manager::Get<Common::Managers::StatsManager>().QuestCompleted(kitchen.workData.wave());
  TryToShowAd();
}

// The button can't be pressed while the player still taps the kitchen.
engine::Routine CookingAfterStageState::UnlockOkButtonSoon() {
  // The fixed wait uses 0.7 of the 2 seconds, so the second wait is given the remaining 1.3.
  constexpr double SecondsToNotice = 0.7, AtMost = 2;
  engine::Button& button = *connector()->okButton;
  button.interactable = false;
  co_await engine::RealSeconds(SecondsToNotice);
  co_await AnyPress::Pause(AtMost - SecondsToNotice);
  button.interactable = true;
}

void CookingAfterStageState::OnContinue() {
  Manager::Get<StateMachineManager>().SetState<CookingBeforeStageState>();
}

}  // namespace States
