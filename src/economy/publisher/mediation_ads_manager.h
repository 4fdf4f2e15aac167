#pragma once

#include <functional>
#include <string>

#include "framework/managers/manager.h"
#include "ports/advertising.h"

/// The calls into an ad mediation library. A port of the game to a phone derives from this class;
/// the defaults show nothing.
struct MediationSdk : Common::Port<MediationSdk> {
  enum class Format { Banner, Interstitial, Incentivized };
  /// Receives the ad library's state texts for an ad, such as "show", "click" or "error".
  using Listener = std::function<void(Format format, const std::string& state)>;
  virtual ~MediationSdk() = default;

  virtual void Start(const std::string& /*publisherId*/, Listener /*listener*/) {}
  /// Begins to download an ad of that format.
  virtual void Fetch(Format) {}
  /// True once an ad of that format is downloaded.
  virtual bool IsAvailable(Format) { return false; }
  /// Shows a full-screen ad or a video. The tag names the occasion in the library's reports.
  virtual void Show(Format, const std::string& /*tag*/) {}
  virtual void ShowBanner(const std::string& /*position*/) {}
  virtual void HideBanner() {}
  /// The height in pixels of the banner that is shown now; 0 without one.
  virtual float BannerHeight() { return 0; }
};

/// Shows ads through a MediationSdk, and counts them in the statistics. In a scene that holds this
/// manager, the screens' banners and full-screen ads go to it instead of to IPlatform.
class MediationAdsManager : public Common::Managers::Manager, public Advertising {
 public:
  std::string publisherId;  // the game's account with the ad library; Init throws if it is empty
  DESCRIBE(MediationAdsManager, Manager, publisherId)

  bool interstitialAdsAvaible() const;
  /// Shows a full-screen ad if one is downloaded, and returns whether it did. `onShow` is called
  /// when the ad appears.
  bool TryToShowAdWithTag(const std::string& tag, std::function<void()> onShow = {});
  /// Shows a video. `onResult` is called once, with true if the player watched it to its end.
  void TryToShowRewardedAdWithTag(const std::string& tag, std::function<void(bool)> onResult);
  /// Shows a banner at a position such as "top", and again after each error until HideBanner.
  void ShowBanner(const std::string& position);
  void HideBanner();

  bool IsThere() override { return true; }
  bool ShowDue() override { return TryToShowAdWithTag("Common"); }
  void SetBanner(bool shown) override;
  float BannerHeight() override { return MediationSdk::get().BannerHeight(); }

  void Init() override;

 private:
  void Show(MediationSdk::Format format, const std::string& tag);
  void OnState(MediationSdk::Format format, const std::string& state);

  std::function<void()> onInterstitialAdShow_;
  std::function<void(bool)> onRewardedAdResult_;
  std::string bannerPosition_;  // empty while no banner is wanted
};
