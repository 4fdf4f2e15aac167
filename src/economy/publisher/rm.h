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

struct RM {
  using Callback = std::function<void(bool granted)>;

  /// Asks for a reward. `callback` hears the answer once, perhaps before this returns, or never.
  /// `error` is called if nobody can be asked. `name` is what the reward is known by in the log.
  /// Only the latest request can still be answered.
  static void PostReward(const std::string& name, Callback callback,
                         std::function<void()> error = {});
};
