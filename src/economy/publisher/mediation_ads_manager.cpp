/*
 * Passes ad requests to the MediationSdk and turns the state texts it sends back into callbacks
 * and statistics. Init starts the library with a listener, and OnState receives its reports. The
 * callback of a full-screen ad or video is stored before the request, then taken out by the
 * matching report. The wanted banner position is kept as well, so that a failed banner can be
 * requested again.
 */
#include "economy/publisher/mediation_ads_manager.h"

#include "common/scene/version_dependend.h"
#include "framework/stats/stats_manager.h"

REGISTER_COMPONENT(MediationAdsManager)

using Common::Managers::StatsManager;
using Format = MediationSdk::Format;

void MediationAdsManager::Init() {
  if (publisherId.empty())
    throw std::runtime_error("The publisher id of MediationAdsManager cannot be empty");
  // The listener holds a Ref, because the library may still report after this manager is gone.
  MediationSdk::get().Start(publisherId,
                            [self = engine::Ref(*this)](Format format, const std::string& state) {
                              if (self) self->OnState(format, state);
                            });
  MediationSdk::get().Fetch(Format::Interstitial);
  MediationSdk::get().Fetch(Format::Incentivized);
}

bool MediationAdsManager::interstitialAdsAvaible() const {
  return MediationSdk::get().IsAvailable(Format::Interstitial);
}

bool MediationAdsManager::TryToShowAdWithTag(const std::string& tag, std::function<void()> onShow) {
  if (!interstitialAdsAvaible()) return false;
  onInterstitialAdShow_ = std::move(onShow);
  Show(Format::Interstitial, tag);
  return true;
}

void MediationAdsManager::TryToShowRewardedAdWithTag(const std::string& tag,
                                                     std::function<void(bool)> onResult) {
  onRewardedAdResult_ = std::move(onResult);
  Show(Format::Incentivized, tag);
}

// Counts the ad when it is requested, without waiting for a "show" report.
void MediationAdsManager::Show(Format format, const std::string& tag) {
  MediationSdk::get().Show(format, VersionDependend::applicationBundleIdentifier() + "." + tag);
  Get<StatsManager>().AdShown();
}

void MediationAdsManager::ShowBanner(const std::string& position) {
  bannerPosition_ = position;
  MediationSdk::get().ShowBanner(position);
}

void MediationAdsManager::HideBanner() {
  bannerPosition_.clear();
  MediationSdk::get().HideBanner();
}

// Acts only on a change, so a banner already shown at another position stays there.
void MediationAdsManager::SetBanner(bool shown) {
  if (shown && bannerPosition_.empty()) ShowBanner("top");
  if (!shown && !bannerPosition_.empty()) HideBanner();
}

void MediationAdsManager::OnState(Format format, const std::string& state) {
  if (state == "click") Get<StatsManager>().AdClicked();
  if (format == Format::Banner && state == "error" && !bannerPosition_.empty())
    MediationSdk::get().ShowBanner(bannerPosition_);
  // The stored callback is emptied before it runs, so it can request another ad without its new
  // callback being lost.
  if (format == Format::Interstitial && state == "show")
    if (const auto onShow = std::exchange(onInterstitialAdShow_, nullptr)) onShow();
  const bool complete = state == "incentivized_result_complete";
  if (format == Format::Incentivized && (complete || state == "incentivized_result_incomplete"))
    if (const auto onResult = std::exchange(onRewardedAdResult_, nullptr)) onResult(complete);
}
