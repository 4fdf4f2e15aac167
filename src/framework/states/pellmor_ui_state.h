// Base of nearly every screen: its view, the common background, the opening sound, and the rules
// about advertisements and policies.
#pragma once

#include "framework/audio/game_sound.h"
#include "framework/config/modules/policy_popup_module.h"
#include "framework/states/ui_connected_state.h"
#include "framework/stats/stats_manager.h"

namespace States {

/// The non-template base of PellmorUIState. It handles a screen's background, opening sound, ads
/// and policy popups.
class PellmorScreen : public ViewState {
 public:
  bool playSoundOnStart = false;
  Gameplay::Audio::GameSound playSoundOnStartSound = Gameplay::Audio::GameSound::WINDOW_SLIDE_IN;
  DESCRIBE(PellmorScreen, ViewState, playSoundOnStart, playSoundOnStartSound)

  struct AutoAdsConfig {
    bool autoShowOnStart = false;
    Common::Managers::StatsManager::AdReason properAdReason =
        Common::Managers::StatsManager::AdReason::PELLMOR_TITLE;
  };

  // A screen overrides these getters to choose its background, the shade over it, and its ads.
  virtual bool hasBackground() const { return true; }
  virtual bool hasBackgroundOverlay() const { return true; }
  virtual bool canShowBanner() const { return true; }
  virtual AutoAdsConfig autoAdsConfig() const { return {}; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void UnfreezeState() override;

  /// Shows a full-screen ad if the ad rules say that one is due on this screen.
  void TryToShowAd();

 protected:
  /// Sets whether the frame rate statistics count the coming frames as menu or as gameplay.
  void SetFPSMode(GameMode mode);
  void ResetCommonUI();

 private:
  /// Shows or hides the ad banner, as the banner rule and this screen allow.
  void UpdateBanner();

  bool shownInterstitial_ = false;  // true if a full-screen ad was shown since the screen started
};

/// The start parameter of the policy popup.
struct PolicyPopupStateStartParameter : StartParameter {
  Common::Managers::PolicyPopupData popupData;
};

template <class TConnector>
using PellmorUIState = UIConnectedState<TConnector, PellmorScreen>;

}  // namespace States
