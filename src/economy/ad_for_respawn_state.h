#pragma once

#include "screens/popups/generic_popup_state.h"

namespace States {

struct AdForRespawnStartParameter : StartParameter {
  // Translation keys in place of the usual words.
  std::string titleTextKey = "gameover.watchads";
  std::string buttonOkTextKey = "gameover.continue";
  std::string buttonCancelTextKey = "gameover.giveup";
  /// Shown where points are counted, which take the place of "{0}" or stand behind it.
  std::string scoreTextKey = "gameover.score", scoreText = "Your score: ";
  std::string rewardedTag = "Respawn";  // as RM::PostReward has it
  /// What he has chosen, or was given. They close the popup, which is on top then.
  std::function<void()> onAccept, onRefuse;
};

/// The player has lost, and may go on all the same, as a reward.
class AdForRespawnState : public GenericPopupTitleState {
 public:
  DESCRIBE(AdForRespawnState, GenericPopupTitleState)

  AutoAdsConfig autoAdsConfig() const override {
    return {.autoShowOnStart = true,
            .properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_RESPAWN};
  }
  /// Needs an AdForRespawnStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void FinishState() override;

 private:
  void Ask();

  std::shared_ptr<AdForRespawnStartParameter> offer_;
  double asksUntil_ = 0;  // real time; a platform may forget to answer
};

}  // namespace States
