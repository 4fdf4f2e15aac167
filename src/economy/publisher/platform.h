// The bridge to a publisher: who brings the game to a phone derives from IPlatform, and hands his
// answers to NativeMsgReceiver.
//
//   struct Phone : Tolvane::IPlatform {
//     bool ShowRewardedVideoAd(int request) override { return Send("ShowRewardedVideoAd", request);
//     }
//   } phone;
//   void OnMessage(int request) { Tolvane::NativeMsgReceiver::OnRewardedVideoAdSuccess(request); }
#pragma once

#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/describe.h"

namespace Tolvane {

/// What a phone shows while the game isn't running.
struct Reminder {
  std::string callbackData;  // tells which one it was that led the player back
  std::string name, body;
  double time = 0;  // UTC
  DESCRIBE(Reminder, void, callbackData, name, body, time)
};

/// What the game requests. False, or an exception: nobody can be asked. On a desktop there is
/// nothing to do for a reward, so each one is granted at once; nothing else is shown or sold.
struct IPlatform : Common::Port<IPlatform> {
  virtual ~IPlatform() = default;
  /// Answers through NativeMsgReceiver, now or later.
  virtual bool ShowRewardedVideoAd(int request);

  /// There may be advertisements, so that the player can wish to be rid of them.
  virtual bool ShowsAds() { return false; }
  /// A whole page between two screens; some shops for phones want the second kind.
  virtual bool ShowInterstitialAd() { return false; }
  virtual bool ShowInterstitialAd2() { return false; }
  /// A box of offers.
  virtual bool BaoXiang() { return false; }

  /// The price of a package as the phone's shop writes it. "": it can't be bought.
  virtual std::string PriceOf(const std::string& /*product*/) { return ""; }
  /// The player wants to pay. Once he has, the shop tells it with OnPaid.
  virtual bool Buy(const std::string& /*product*/) { return false; }
  /// The player has what he paid for, and keeps it. Until then the shop tells OnPaid of the
  /// purchase again at each start.
  virtual void Finish(const std::string& /*purchase*/) {}

  /// The player has allowed reminders.
  virtual bool MayRemind() { return false; }
  /// These take the place of all earlier ones.
  virtual void Remind(const std::vector<Reminder>& /*reminders*/) {}
  /// The callbackData of the reminder that the player began this game with.
  virtual std::string OpenedBy() { return ""; }
};

/// Takes a platform's answers. An answer to any other request than the one that waits changes
/// nothing, and returns false.
struct NativeMsgReceiver {
  static bool OnRewardedVideoAdSuccess(int request) { return Answer(request, true); }
  static bool OnRewardedVideoAdRefused(int request) { return Answer(request, false); }
  /// Gives the player the coins of a package, once for each purchase, however often it is told.
  /// False: it can't be given yet, or there is no such package.
  static bool OnPaid(const std::string& product, const std::string& purchase);

 private:
  static bool Answer(int request, bool granted);
};

}  // namespace Tolvane
