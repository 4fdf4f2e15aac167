// The bridge to a publisher: who brings the game to a phone derives from IPlatform, and hands his
// answers to NativeMsgReceiver.
//
//   struct Phone : Tolvane::IPlatform {
//     bool ShowRewardedVideoAd(int request) override { return Send("ShowRewardedVideoAd", request);
//     }
//   } phone;
//   void OnMessage(int request) { Tolvane::NativeMsgReceiver::OnRewardedVideoAdSuccess(request); }
#pragma once

#include "common/core/port.h"

namespace Tolvane {

/// What the game requests. False, or an exception: nobody can be asked. On a desktop there is
/// nothing to do for a reward, so each one is granted at once, and nothing else is shown.
struct IPlatform : Common::Port<IPlatform> {
  virtual ~IPlatform() = default;
  /// Answers through NativeMsgReceiver, now or later.
  virtual bool ShowRewardedVideoAd(int request);
  /// A whole page between two screens; some shops for phones want the second kind.
  virtual bool ShowInterstitialAd() { return false; }
  virtual bool ShowInterstitialAd2() { return false; }
  /// A box of offers.
  virtual bool BaoXiang() { return false; }
};

/// Takes a platform's answers. An answer to any other request than the one that waits changes
/// nothing, and returns false.
struct NativeMsgReceiver {
  static bool OnRewardedVideoAdSuccess(int request) { return Answer(request, true); }
  static bool OnRewardedVideoAdRefused(int request) { return Answer(request, false); }

 private:
  static bool Answer(int request, bool granted);
};

}  // namespace Tolvane
