/*
 * Runs the screen of the cure minigame and the popup that follows a won cure. Each frame,
 * UpdateState hands the elapsed time and the state of the button to the fight kept by
 * HospitalManager, draws the result and acts on its end: a win leads to the popup, a loss closes
 * the screen with a toast. Both screens borrow the patient's figure through a PatientPortrait and
 * return it in FinishState. The manager must keep the patient and the reward until the popup has
 * closed, because the popup reads both.
 */
#include "minigames/hospital/cure_patient_state.h"

#include "common/scene/any_press.h"
#include "economy/free_reward.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "minigames/hospital/hospital_tutorial.h"
#include "minigames/hospital/patient.h"
#include "screens/play/controls_for.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/popups/toast_manager.h"

namespace States {

REGISTER_COMPONENT(CurePatientStateConnector)
REGISTER_COMPONENT(CurePatientState)
REGISTER_COMPONENT(PatientCuredPopupStateConnector)
REGISTER_COMPONENT(PatientCuredPopupState)

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;
using Gameplay::Audio::MixersManager;

// A person is shown through a HumanRepresentation, which End resets. Any other figure is itself
// moved under a temporary holder, so End has to move it back.
void PatientPortrait::Show(engine::Preview& preview) {
  // The patient's figure is turned by this many degrees, so that it nearly faces the camera.
  constexpr float Yaw = 165;
  const Patient* patient = HospitalManager::get()->patient();
  engine::Object* figure = patient ? patient->Figure() : nullptr;
  if (!figure) return;
  if (auto* graphic = figure->Get<PlayerGraphic>()) {
    person_.emplace(graphic);
    return person_->UIModeOn([&](engine::Object& holder) {
      holder.SetAngles({0, Yaw, 0});
      preview.Show(holder);
    });
  }
  animal_ = figure;
  // Must be read before SetParent replaces it, since End puts the figure back under this parent.
  originalParent_ = figure->Parent();
  holder_ = engine::CreateObject("Portrait");
  figure->SetParent(holder_, engine::Placement::KeepLocal);
  // The world is paused below the screen, so the animation would stand still on scaled time.
  figure->GetInChildren<engine::Animator>()->unscaled = true;
  holder_->SetAngles({0, Yaw, 0});
  preview.Show(*holder_);
}

// Can run twice for one Show: Fail calls it early, and FinishState calls it again when the screen
// closes. The figure leaves the holder before the holder is destroyed.
void PatientPortrait::End() {
  person_.reset();
  if (animal_ && originalParent_) {
    animal_->GetInChildren<engine::Animator>()->unscaled = false;
    animal_->SetParent(originalParent_, engine::Placement::KeepLocal);
  }
  engine::Destroy(holder_);
}

void CurePatientState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  // The fight waits for a first press each time the screen opens. `failedLast_` is deliberately
  // not reset here, because ShowLesson needs it from the previous cure.
  begun_ = false;
  auto& view = *connector();
  view.returnButton->clicked.Add(*this, [this] { Leave(); });
  const auto& hospital = *HospitalManager::get();
  const Patient* patient = hospital.patient();
  // Nothing can be shown without a patient. The return button already works by now, and
  // UpdateState closes the screen on its next call.
  if (!patient) return;
  view.patient->part = patient->HeadShare();
  portrait_.Show(*view.patient);
  const PatientConfig& illness = patient->patientConfig();
  view.medicine->sprite = hospital.upgrades[illness.upgradeIdNeededToHeal].icon;
  ShowLesson(illness.isSuperstar);
}

void CurePatientState::Leave() { Manager::Get<StateMachineManager>().PopState(); }

// The lesson appears when the tutorial asks for it or after a failed cure. Only the tutorial's
// lesson hides the return button; after a mere failure the player may leave.
void CurePatientState::ShowLesson(bool superstar) {
  using enum HospitalTutorial::Phase;
  const HospitalTutorial& tutorial = HospitalManager::get()->hospitalTutorial();
  const bool isLesson = tutorial.IsDue(superstar ? Superstar : FirstCure);
  connector()->lesson->SetActive(isLesson || failedLast_);
  // A toast would cover the lesson.
  if (isLesson || failedLast_) Manager::Get<ToastManager>().HideNotificationImmediately();
  connector()->returnButton->Owner().SetActive(!isLesson);
  TranslateText& text = *connector()->lessonText;
  if (superstar) {
    text.translationKey = "hospital.lesson.star";
    text.defaultText =
        "This one is famous! It takes long to heal a star, but it brings ten times as much.";
  } else if (ControlsFor::InUse() == ControlsFor::Hands::Touch) {
    text.translationKey = "hospital.lesson.cure.touch";
    text.defaultText =
        "Hold a finger on the screen to push the medicine to the right, lift it to let it back. "
        "Keep it on the virus!";
  }
  text.ForceRefresh();
}

void CurePatientState::UpdateState() {
  PellmorScreen::UpdateState();
  auto& hospital = *HospitalManager::get();
  auto& screens = Manager::Get<StateMachineManager>();
  if (!hospital.fight())
    return screens.PopState();  // the patient vanished before the screen opened
  // ShowFight below uses the patient without a check, so this has to come first.
  if (!hospital.patient()) return screens.PopState();
  const bool isPressed = connector()->fightCureButton->pressed();
  // When the player returns from another window, the fight waits for his next press.
  begun_ = (begun_ || isPressed) && !engine::Loop::Paused();
  // Time passes unscaled because the world is paused. Until `begun_` is true the bars are drawn
  // but don't move.
  if (begun_) hospital.Pass(engine::Clock::UnscaledDelta(), isPressed);
  ShowFight(*hospital.fight());
  if (hospital.fight()->Won()) {
    failedLast_ = false;
    // Must come before the popup opens, whose StartState reads the reward made here. It also ends
    // the fight, so LeaveCure has no progress left to store when this screen finishes.
    hospital.PatientCured();
    screens.SetState<PatientCuredPopupState>();
  } else if (hospital.fight()->Lost()) {
    Fail();
  }
}

void CurePatientState::Fail() {
  constexpr float SecondsToRead = 4.5f;
  failedLast_ = true;
  auto& hospital = *HospitalManager::get();
  const Patient& patient = *hospital.patient();
  // Clears the stored progress and ends the fight before PopState. Were the fight still there,
  // LeaveCure would write its progress back to the patient, and the next attempt wouldn't start
  // afresh.
  hospital.PatientNotCured();
  portrait_.End();  // gives the patient the figure back, which sneezes
  patient.Sneeze();
  Manager::Get<StateMachineManager>().PopState();
  // One toast holds both texts, so that the bad news never stands alone.
  Manager::Get<ToastManager>().ShowToast(
      engine::Join(
          TranslationsManager::GetText("hospital.toast.minigame.failed",
                                       "You failed. Patient lost health!"),
          "\n",
          TranslationsManager::GetText("hospital.try.again",
                                       "Achoo! Try again, and keep the medicine on the virus.")),
      SecondsToRead);
  StartRoutine(KeepToolsAway());
}

/// Hides the tools until the player has pressed nothing for a moment. He may still tap when the
/// cure ends, and would dig a hole into the floor.
engine::Routine CurePatientState::KeepToolsAway() {
  const auto* view = GameplayStateConnector::Current();
  if (!view) co_return;
  using enum GameplayActionButton;
  // The buttons stay hidden as long as `tools` lives, so it has to be a named variable that lasts
  // across the co_await.
  const Hidden tools = view->SetButtonVisibility({DIG_BUTTON, ADD_BUTTON}, false);
  co_await AnyPress::Pause();
}

// If the player leaves in the middle of a fight, LeaveCure keeps his progress for the next
// attempt. After a win or a loss the fight is already gone, and it does nothing.
void CurePatientState::FinishState() {
  portrait_.End();
  HospitalManager::get()->LeaveCure();
  PellmorScreen::FinishState();
}

void CurePatientState::ShowFight(const BarFight& fight) {
  auto& view = *connector();
  auto moveHandle = [](engine::Area& handle, float middle, float width) {
    // Anchors are fractions of the track: a middle of 0.5 and a width of 0.1 give a handle from
    // 0.45 to 0.55.
    handle.anchor = {{middle - width / 2, 0}, {middle + width / 2, 1}};
  };
  moveHandle(*view.miniGameMedHandle, fight.Bar(), fight.rules().bar);
  moveHandle(*view.miniGameVirusHandle, fight.Mark(), fight.rules().mark);
  view.miniGameMedHandleImage->color = fight.IsOnMark() ? view.MedNearColor : view.MedFarColor;
  // Progress counts in percent while the fill is a fraction, so 40 fills 0.4 of the image.
  view.progress->fillAmount = fight.Progress() / 100;
  HospitalManager::get()->patient()->ShowProgress(fight.Progress() / 100);
}

void PatientCuredPopupState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& hospital = *HospitalManager::get();
  auto& view = *connector();
  if (const auto& reward = hospital.reward()) {
    view.prestigeEarnedText->text = engine::Join("+", reward->prestigeAdded);
    view.moneyEarnedText->text = engine::Join("+", reward->coinsAdded);
  }
  portrait_.Show(*view.patient);
  if (const Patient* patient = hospital.patient()) patient->Laugh();
  view.okButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  // While the next gift isn't ready, there is nothing to press.
  view.rewardButton->Owner().SetActive(FreeReward::UpdateFilled("DoubleCoins") == 1);
  view.rewardButton->clicked.Add(*this, [] {
    // The reward is copied when the button is pressed, because CleanUp empties the manager's own
    // when the popup closes. PatientCured has already paid it once, so paying it again doubles it.
    FreeReward::Take("DoubleCoins", [reward = HospitalManager::get()->reward()] {
      if (reward) HospitalManager::get()->AddReward(*reward);
      // The player may have closed the popup before the reward was granted.
      auto& screens = Manager::Get<StateMachineManager>();
      if (screens.IsCurrentStateA<PatientCuredPopupState>()) screens.PopState();
    });
  });
}

// The figure goes back first, so that the patient laughs in the world. CleanUp has to follow the
// laugh, because it makes the manager forget the patient.
void PatientCuredPopupState::FinishState() {
  portrait_.End();
  if (const Patient* patient = HospitalManager::get()->patient()) patient->Laugh();
  HospitalManager::get()->CleanUp();
  PellmorScreen::FinishState();
}

}  // namespace States
