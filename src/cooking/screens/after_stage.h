#pragma once

#include "cooking/screens/top_bar.h"
#include "framework/states/pellmor_ui_state.h"
#include "screens/widgets/animated_text_counter.h"

namespace States {

class CookingAfterStageStateConnector : public UIConnector {
 public:
  engine::Ref<TranslateText> day, guests, newLevel;
  engine::Ref<engine::Text> todaysGoal, goalBonusGold, goalBonusPrestige;
  engine::Ref<Common::GameUI::AnimatedTextCounter> earnings;
  engine::Ref<engine::Object> goalCompletedGO, goalFailedGO;
  /// Shown instead of `goalFailedGO` if all guests were served. It tells how they would pay more.
  engine::Ref<engine::Object> allHappy;
  engine::Ref<engine::Object> confetti;  // shown when the goal is reached
  engine::Ref<engine::Button> okButton;
  DESCRIBE(CookingAfterStageStateConnector, UIConnector, day, guests, newLevel, todaysGoal,
           goalBonusGold, goalBonusPrestige, earnings, goalCompletedGO, goalFailedGO, allHappy,
           confetti, okButton)
  REQUIRED(day, guests, newLevel, todaysGoal, goalBonusGold, goalBonusPrestige, earnings,
           goalCompletedGO, goalFailedGO, allHappy, confetti, okButton)
};

/// The results screen after a wave. The earnings are already stored when it opens.
class CookingAfterStageState : public PellmorUIState<CookingAfterStageStateConnector> {
 public:
  DESCRIBE(CookingAfterStageState, PellmorUIState<CookingAfterStageStateConnector>)

  bool hasBackground() const override { return false; }
  AutoAdsConfig autoAdsConfig() const override {
    return {.properAdReason = Common::Managers::StatsManager::AdReason::COOKING_BETWEEN_STAGE};
  }
  World world() const override { return {.goesOn = true, .drawn = true}; }
  engine::Button* WayOut() const override { return connector()->okButton; }
  void StartState(const StartParameterPtr& parameter) override;

 private:
  engine::Routine UnlockOkButtonSoon();
  void OnContinue();
};

}  // namespace States
