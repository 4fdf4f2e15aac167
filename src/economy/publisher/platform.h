// The bridge to a phone's native side. A port of the game to a phone derives from IPlatform to send
// the game's requests, and passes the answers to NativeMsgReceiver.
//
//   struct Phone : Tolvane::IPlatform {
//     bool ShowRewardedVideoAd(const std::string& id) override { return Send("Video", id); }
//   } phone;
//   void OnVideoWatched(std::string id) { NativeMsgReceiver::OnRewardedVideoAdSuccess(id); }
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/describe.h"

namespace Tolvane {

/// A local notification, which the phone shows while the game isn't running.
struct Reminder {
  std::string callbackData;  // the notification's id; IPlatform::OpenedBy returns it after a tap
  std::string name, body;    // the notification's title and text
  double time = 0;           // when to show the notification, in seconds since 1970 (UTC)
  DESCRIBE(Reminder, void, callbackData, name, body, time)
};

/// The game's requests to the platform's native code, for ads, payments and notifications. A
/// request that can't be sent returns false or throws. The defaults are the desktop's: every reward
/// is granted at once, and nothing is shown or sold.
struct IPlatform : Common::Port<IPlatform> {
  virtual ~IPlatform() = default;
  /// Plays a rewarded video; returns false if it can't be requested. The answer goes to
  /// NativeMsgReceiver with the same request id (a UUID), now or later.
  virtual bool ShowRewardedVideoAd(const std::string& request);

  /// True if this platform has ads at all.
  virtual bool ShowsAds() { return false; }
  /// Shows a full-screen ad, and returns whether it did. ShowInterstitialAd2 is a variant that one
  /// app store needs; ADManager chooses which to call.
  virtual bool ShowInterstitialAd() { return false; }
  virtual bool ShowInterstitialAd2() { return false; }
  /// Shows the publisher's "treasure box" ad, and returns whether it did.
  virtual bool BaoXiang() { return false; }
  /// Shows or hides the banner at the top of the screen.
  virtual void SetBanner(bool /*shown*/) {}
  /// The height in pixels of the banner that is shown now; 0 without one.
  virtual float BannerHeight() { return 0; }

  /// The price of a coin package as the app store writes it, or "" if it isn't for sale.
  virtual std::string PriceOf(const std::string& /*product*/) { return ""; }
  /// Starts a payment, or returns false if it can't. When the payment has succeeded, the platform's
  /// native code calls NativeMsgReceiver::OnPaid.
  virtual bool Buy(const std::string& /*product*/) { return false; }
  /// Confirms that the coins of a purchase are safely stored. Until then, the platform's native
  /// code must repeat NativeMsgReceiver::OnPaid for that purchase at each start of the game.
  virtual void Finish(const std::string& /*purchase*/) {}

  /// True if the player has allowed notifications.
  virtual bool MayRemind() { return false; }
  /// Schedules these notifications in place of all earlier ones.
  virtual void Remind(const std::vector<Reminder>& /*reminders*/) {}
  /// The callbackData of the notification that started the game, or "" if none did.
  virtual std::string OpenedBy() { return ""; }
};

/// Receives messages from the platform's native code. Each carries a key, such as a request id, and
/// runs the handler that is registered under that key. The receiving function returns false if
/// there is no such handler.
struct NativeMsgReceiver {
  using Handler = std::function<void(const std::string& key)>;
  /// Registers a handler. Returns false for an empty key, or one that has a handler already.
  static bool AddEvent(const std::string& key, Handler handler);
  /// Unregisters the key's handler. Returns false if it had none.
  static bool RemoveEvent(const std::string& key);
  static bool HasEvent(const std::string& key);
  /// Runs the key's handler, which may remove itself. Returns false if there is none, or it throws.
  static bool MsgProcess(const std::string& key);

  // The native side calls the On... functions with its answers. Each returns false if nothing waits
  // for that request or key.
  static bool OnRewardedVideoAdSuccess(const std::string& request) { return MsgProcess(request); }
  static bool OnRewardedVideoAdRefused(const std::string& request);
  static bool OnBannerAdSuccess(const std::string& key) { return MsgProcess(key); }
  static bool OnFullScreeAdSuccess(const std::string& key) { return MsgProcess(key); }
  /// Gives the player the coins of a package, once for each purchase id however often it is called.
  /// Returns false while the game is still starting, and for an unknown product.
  static bool OnPaid(const std::string& product, const std::string& purchase);
};

}  // namespace Tolvane
