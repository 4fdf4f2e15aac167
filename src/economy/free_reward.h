// Rewards that the player can take again and again, with a cooldown for each kind
// ("free.reward.wait"). The reward's button fills up during the cooldown.
//
//   FreeReward::Take("Resources", [] { GiveResources(); });
//
// To show the cooldown, put this on top of the button in the view:
//
//   <object template="widgets/reward-wait"> <RewardWait reward="Resources"/> </object>
#pragma once

#include <functional>
#include <string>

namespace FreeReward {

/// Returns how much of the cooldown has passed, from 0 to 1. At 1 the reward can be taken. If the
/// clock was set back, the cooldown begins again.
float UpdateFilled(const std::string& reward);
/// Requests a rewarded video. If the reward is granted, calls `give` and starts the reward's
/// cooldown. Does nothing during the cooldown.
void Take(const std::string& reward, std::function<void()> give);
/// Calls `give` and starts the cooldown in one store transaction, without requesting a video.
/// Returns false and does nothing during the cooldown.
bool Give(const std::string& reward, const std::function<void()>& give);

}  // namespace FreeReward
