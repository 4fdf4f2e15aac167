// The one road to a reward that isn't earned by playing: more blocks, some coins, a second try.
//
//   RM::PostReward("Coins", [](bool granted) {
//     if (granted) SoftCurrency::get().OnSoftCurrencyChange(100);
//   });
//
// Screens that first show the player what he gets push a WatchXAdsPopUpState instead.
#pragma once

#include <functional>
#include <string>

#include "common/core/port.h"

struct RM {
  using Callback = std::function<void(bool granted)>;

  /// Asks for a reward. `callback` hears the answer once, perhaps before this returns, or never.
  /// `error` is called if nobody can be asked. `name` is what the reward is known by in the log.
  /// Only the latest request can still be answered.
  static void PostReward(const std::string& name, Callback callback,
                         std::function<void()> error = {});
};

namespace Tolvane {

/// Who decides about rewards. On a desktop there is nothing to do for them: each request is granted
/// at once. Another platform derives from this one.
struct IPlatform : Common::Port<IPlatform> {
  virtual ~IPlatform() = default;
  /// Answers through NativeMsgReceiver, now or later. False, or an exception: it can't be asked.
  virtual bool ShowRewardedVideoAd(int request);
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
