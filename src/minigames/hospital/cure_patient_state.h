#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "minigames/hospital/hospital_manager.h"
#include "player/looks/human_representation.h"
#include "screens/widgets/simple_repeat_button.h"

namespace States {

/// Borrows the current patient's figure for a Preview. End puts the figure back into the world.
class PatientPortrait {
 public:
  void Show(engine::Preview& preview);
  void End();

 private:
  std::optional<HumanRepresentation> person_;
  engine::Ref<engine::Object> animal_, originalParent_, holder_;
};

class CurePatientStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton;
  engine::Ref<engine::Preview> patient;
  /// The button that the player holds to move the medicine bar. It covers the screen, and Space
  /// presses it, too.
  engine::Ref<GameUI::SimpleRepeatButton> fightCureButton;
  /// The medicine bar and the virus. They are moved along the track by their anchors.
  engine::Ref<engine::Area> miniGameMedHandle, miniGameVirusHandle;
  engine::Ref<engine::Image> miniGameMedHandleImage, medicine, progress;
  engine::Color MedNearColor, MedFarColor;
  engine::Ref<engine::Object> lesson;
  engine::Ref<TranslateText> lessonText;
  DESCRIBE(CurePatientStateConnector, UIConnector, returnButton, patient, fightCureButton,
           miniGameMedHandle, miniGameVirusHandle, miniGameMedHandleImage, medicine, progress,
           MedNearColor, MedFarColor, lesson, lessonText)
  REQUIRED(returnButton, patient, fightCureButton, miniGameMedHandle, miniGameVirusHandle,
           miniGameMedHandleImage, medicine, progress, lesson, lessonText)
};

/// The screen of the cure minigame, in which the player keeps the medicine bar on the virus. The
/// world is paused below it.
class CurePatientState : public PellmorUIState<CurePatientStateConnector> {
 public:
  DESCRIBE(CurePatientState, PellmorUIState<CurePatientStateConnector>)

  bool hasBackground() const override { return false; }
  World world() const override { return {.drawn = true}; }
  /// Closes the screen. Escape calls this even during a lesson, when the return button is hidden.
  void Leave() override;
  bool hasBackgroundOverlay() const override { return false; }
  AutoAdsConfig autoAdsConfig() const override {
    return {.properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_CURE};
  }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;

 private:
  void ShowLesson(bool superstar);
  void Fail();
  static engine::Routine KeepToolsAway();
  void ShowFight(const BarFight& fight);

  PatientPortrait portrait_;
  bool begun_ = false;  // false while the fight waits for a press
  bool failedLast_ =
      false;  // true if the last cure failed, so that the next one begins with the lesson
};

class PatientCuredPopupStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Preview> patient;
  engine::Ref<engine::Button> okButton, rewardButton;
  engine::Ref<engine::Text> prestigeEarnedText, moneyEarnedText;
  DESCRIBE(PatientCuredPopupStateConnector, UIConnector, patient, okButton, rewardButton,
           prestigeEarnedText, moneyEarnedText)
  REQUIRED(patient, okButton, rewardButton, prestigeEarnedText, moneyEarnedText)
};

/// Shows the reward of a cure, and offers to double it whenever the free reward's cooldown is over.
class PatientCuredPopupState : public PellmorUIState<PatientCuredPopupStateConnector> {
 public:
  DESCRIBE(PatientCuredPopupState, PellmorUIState<PatientCuredPopupStateConnector>)

  bool hasBackground() const override { return false; }
  World world() const override { return {.drawn = true}; }
  void StartState(const StartParameterPtr& parameter) override;
  void FinishState() override;
  engine::Button* WayOut() const override { return connector()->okButton; }

 private:
  PatientPortrait portrait_;
};

}  // namespace States
