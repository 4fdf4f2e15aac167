#pragma once

#include "screens/popups/generic_popup_state.h"

namespace States {

/// The texts and callbacks of AdForRespawnState.
struct AdForRespawnStartParameter : StartParameter {
  struct Text {
    std::string translationKey, defaultText;
  };
  // The translation keys of the title and of the two buttons
  std::string titleTextKey = "gameover.watchads";
  std::string buttonOkTextKey = "gameover.continue";
  std::string buttonCancelTextKey = "gameover.giveup";
  // The English texts of the title and of the OK button
  std::string titleText = "Don't give up!", buttonOkText = "Try again";
  /// The popup's message, shown only in editions with a score. The score replaces its "{0}", or
  /// else is appended.
  Text aditionalTexts{"gameover.score", "Your score: "};
  std::string rewardedTag = "Respawn";  // the reward's name in the log
  /// `onAccept` is called when the reward was granted, `onRefuse` when the player declines. Each
  /// must close the popup.
  std::function<void()> onAccept, onRefuse;
};

/// The popup that offers a player who has just lost to go on, as the reward for a video. If the
/// video fails, the popup says so and stays open for another try.
class AdForRespawnState : public GenericPopupTitleState {
 public:
  DESCRIBE(AdForRespawnState, GenericPopupTitleState)

  AutoAdsConfig autoAdsConfig() const override {
    return {.autoShowOnStart = true,
            .properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_RESPAWN};
  }
  /// Opens the popup. Throws unless the parameter is an AdForRespawnStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void FinishState() override;

 private:
  void Ask();
  void ShowFailure();

  std::shared_ptr<AdForRespawnStartParameter> offer_;
  /// While a video ad request is pending, no new one is made before this time, in real seconds
  /// since the program started; 0 if none is pending.
  double asksUntil_ = 0;
};

}  // namespace States
