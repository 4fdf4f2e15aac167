/*
 * Passes the game's requests for ads on to the publisher's platform. Publisher answers the
 * Advertising port, and its ShowDue goes through ADManager, which chooses the interstitial by the
 * platform that AutoAdSettings::Receiver has set.
 */
#include "economy/publisher/ad_manager.h"

#include "economy/publisher/platform.h"
#include "engine/core/loop.h"
#include "ports/advertising.h"

namespace {
bool Ask(bool (Tolvane::IPlatform::*request)()) {
  // Starts as false, so a request that doesn't complete counts as no ad shown.
  bool shown = false;
  engine::Guarded([&] { shown = (Tolvane::IPlatform::get().*request)(); }, "The publisher");
  return shown;
}

struct Publisher : Advertising {
  bool IsThere() override { return Ask(&Tolvane::IPlatform::ShowsAds); }
  bool ShowDue() override { return ADManager::ShowBlackAd(); }
  void SetBanner(bool shown) override {
    engine::Guarded([&] { Tolvane::IPlatform::get().SetBanner(shown); }, "The publisher");
  }
  float BannerHeight() override { return Tolvane::IPlatform::get().BannerHeight(); }
} publisher;
}  // namespace

bool ADManager::ShowBlackAd() {
  return AutoAdSettings::platform == AutoAdSettings::VIVO
             ? Ask(&Tolvane::IPlatform::ShowInterstitialAd2)
             : ShowWhiteAd();
}
bool ADManager::ShowWhiteAd() { return Ask(&Tolvane::IPlatform::ShowInterstitialAd); }
bool ADManager::ShowBox() { return Ask(&Tolvane::IPlatform::BaoXiang); }

// The whole message must match, including case. Any other message leaves `platform` unchanged.
void AutoAdSettings::Receiver(std::string_view message) {
  if (message == "SetPlatform Xm") platform = XiaoMi;
  if (message == "SetPlatform Vivo") platform = VIVO;
  if (message == "SetPlatform Oppo") platform = OPPO;
  if (message == "SetPlatform Hw") platform = HuaWei;
}
