/*
 * Does the work that screens share when they start, are resumed or are updated. Starting and
 * resuming both set the common background, the ad banner and the frame rate mode; only starting
 * plays the sound and may show a full-screen ad. The flag `shownInterstitial_` links the ads: once
 * a full-screen ad was shown, the banner stays hidden until the screen is started anew.
 */
#include "framework/states/pellmor_ui_state.h"

#include "engine/store/store.h"
#include "framework/ads/ads_context.h"
#include "framework/ads/level_based_ad_requirements_module.h"
#include "framework/ads/time_based_ad_requirements_module.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/managers/common_ui_manager.h"
#include "framework/managers/total_playtime_manager.h"
#include "ports/advertising.h"

namespace States {

using Common::Managers::GlobalBannerModule;
using Common::Managers::LevelBasedAdRequirementsModule;
using Common::Managers::Manager;
using Common::Managers::PolicyPopupModule;
using Common::Managers::StatsManager;
using Common::Managers::TimeBasedAdRequirementsModule;
using Gameplay::AdsContext;

void PellmorScreen::StartState(const StartParameterPtr& parameter) {
  ViewState::StartState(parameter);
  ResetCommonUI();
  if (playSoundOnStart) Gameplay::Audio::MixersManager::Play(playSoundOnStartSound);
  // Screen objects are used again, so the flag of the previous opening must be cleared, and before
  // UpdateBanner reads it.
  shownInterstitial_ = false;
  UpdateBanner();
  if (autoAdsConfig().autoShowOnStart) TryToShowAd();
  SetFPSMode(GameMode::Interface);
}

void PellmorScreen::UpdateState() {
  // The popup is found by name, once. If the game has no such type, the pointer stays null and the
  // check is skipped from then on.
  static const engine::Type* const popup = engine::Type::Find("States.PolicyPopupState");
  if (!showsPolicyPopup() || !popup) return;
  auto& policies = Gameplay::ModelManager::Of<PolicyPopupModule>();
  if (!policies.ShouldShowInState(*this)) return;
  auto parameter = std::make_shared<PolicyPopupStateStartParameter>();
  parameter->popupData = policies.GetSettingsForState(*this);
  // The popup opens at the next GUI pass, before any screen is updated, so this screen doesn't ask
  // for it twice.
  Manager::Get<Common::Managers::StateMachineManager>().PushState(*popup, parameter);
}

void PellmorScreen::UnfreezeState() {
  ViewState::UnfreezeState();
  ResetCommonUI();
  UpdateBanner();
  SetFPSMode(GameMode::Interface);
}

void PellmorScreen::TryToShowAd() {
  auto& model = Manager::Get<Gameplay::ModelManager>();
  auto context = AdsContext::StateToContextType(*this);
  std::string id = AdsContext::ContextTypeToStringId(context);
  // The pause context is judged by the total play time in seconds, all others by the level-based
  // rule.
  bool due =
      context == AdsContext::ContextType::PAUSE
          ? model.GetModule<TimeBasedAdRequirementsModule>().HasToShowAdForContext(
                id, Common::Managers::TotalPlaytimeManager::GetTotalPlaytime())
          : model.GetModule<LevelBasedAdRequirementsModule>().HasToShowAdForContext(id, 0, 0);
  // ShowDue is called only if the rule agrees. If either says no, the banner and the statistics
  // stay as they are.
  if (!due || !Advertising::get().ShowDue()) return;
  shownInterstitial_ = true;
  UpdateBanner();
  if (Manager::Contains<StatsManager>())
    Manager::Get<StatsManager>().AdShownWithReason(autoAdsConfig().properAdReason);
}

void PellmorScreen::UpdateBanner() {
  Advertising& ads = Advertising::get();
  if (!ads.IsThere()) return;
  ads.SetBanner(canShowBanner() && !shownInterstitial_ &&
                Gameplay::ModelManager::Of<GlobalBannerModule>().HasToShowGlobalBanner());
}

void PellmorScreen::SetFPSMode(GameMode mode) {
  if (!Manager::Contains<StatsManager>()) return;
  if (auto* reporter = Manager::Get<StatsManager>().GetReporter<FPSStatReporter>())
    reporter->currentMode = mode;
}

void PellmorScreen::ResetCommonUI() {
  Manager::Get<CommonUIManager>().SetBackground(hasBackground(), hasBackgroundOverlay());
}

}  // namespace States
