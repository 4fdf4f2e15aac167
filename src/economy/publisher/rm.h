// Requests rewards that are paid with a video, such as more blocks, some coins or a second try. On
// a desktop there are no videos, and each request is granted at once.
//
//   RM::PostReward("Coins", [](bool granted) {
//     if (granted) SoftCurrency::get().OnSoftCurrencyChange(100);
//   });
//
// To show the reward to the player first, push a WatchXAdsPopUpState instead.
#pragma once

#include <functional>
#include <string>

struct RM {
  using Callback = std::function<void(bool granted)>;

  /// Requests a rewarded video. `callback` gets the answer at most once, perhaps before this
  /// returns. `error` is called if the request can't be sent. `name` only appears in the log. A new
  /// request cancels an unanswered one.
  static void PostReward(const std::string& name, Callback callback,
                         std::function<void()> error = {});
};
