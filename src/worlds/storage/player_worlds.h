// The worlds that belong to the player, bought or given. They stay so when they are deleted.
#pragma once

#include <cstdint>
#include <string>

namespace PlayerWorlds {

inline constexpr const char* WORLDS_KEY = "player.worlds.bought";

bool IsWorldBought(const std::string& worldId);
/// Unix seconds; -1 for a world that isn't the player's.
std::int32_t GetTimeOfBuy(const std::string& worldId);
/// The first time counts, and is told to the statistics.
void OnWorldBought(const std::string& worldId, int price = 0);

}  // namespace PlayerWorlds
