// Base of nearly every screen: its view, the common background, the opening sound, and the rules
// about advertisements and policies.
#pragma once

#include "framework/audio/game_sound.h"
#include "framework/config/modules/policy_popup_module.h"
#include "framework/states/ui_connected_state.h"
#include "framework/stats/stats_manager.h"

namespace States {

/// The part of PellmorUIState that is the same for all views.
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

  // A screen may override these.
  virtual bool hasBackground() const { return true; }
  virtual bool hasBackgroundOverlay() const { return true; }
  virtual bool canShowBanner() const { return true; }
  virtual AutoAdsConfig autoAdsConfig() const { return {}; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void UnfreezeState() override;

  /// Asks the publisher for an advertisement when the rules say that one is due.
  void TryToShowAd();

 protected:
  /// Frame rates are collected for menus and for play apart.
  void SetFPSMode(GameMode mode);
  void ResetCommonUI();

 private:
  /// Asks the banner rule for this screen, and tells the provider of ads the answer.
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
