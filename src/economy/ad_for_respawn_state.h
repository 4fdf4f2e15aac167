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
  std::function<void()> onAccept, onRefuse;  // they close the popup
};

/// The player has lost, and may go on all the same. Who opens it asks for the reward.
class AdForRespawnState : public GenericPopupTitleState {
 public:
  DESCRIBE(AdForRespawnState, GenericPopupTitleState)

  AutoAdsConfig autoAdsConfig() const override {
    return {.autoShowOnStart = true,
            .properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_RESPAWN};
  }
  /// Needs an AdForRespawnStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
};

}  // namespace States
