// The worlds that the player owns, bought or given. He still owns a world after deleting it.
#pragma once

#include <cstdint>
#include <string>

namespace PlayerWorlds {

inline constexpr const char* WORLDS_KEY = "player.worlds.bought";

bool IsWorldBought(const std::string& worldId);
/// Returns the time of purchase in Unix seconds, or -1 if the player doesn't own the world.
std::int32_t GetTimeOfBuy(const std::string& worldId);
/// Records the purchase and reports it to the statistics. Further calls for the same world do
/// nothing.
void OnWorldBought(const std::string& worldId, int price = 0);

/// Reads the list of owned worlds from the store again.
void LoadFromPlayerPrefs();

}  // namespace PlayerWorlds
