// Rewards that the player may have again and again. They come one at a time: after each he waits
// for the next one of its kind, and its button fills meanwhile.
//
//   FreeReward::Take("Resources", [] { GiveResources(); });
//
// In the view, on top of the button that asks for it:
//
//   <object template="widgets/reward-wait"> <RewardWait reward="Resources"/> </object>
#pragma once

#include <functional>
#include <string>

namespace FreeReward {

/// How far the next one is, 0..1; 1: the player can have it.
float Filled(const std::string& reward);
/// Asks for it with RM::PostReward, and gives it. Nothing happens while the player must wait.
void Take(const std::string& reward, std::function<void()> give);
/// For who has asked in another way: calls `give` and begins the wait, which are stored together.
/// False, and nothing happens, while the player must wait.
bool Give(const std::string& reward, const std::function<void()>& give);

}  // namespace FreeReward
