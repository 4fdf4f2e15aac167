#pragma once

#include "gifts/gift_flight.h"

/// The kinds of daily reward. The settings name a kind by its number.
enum class DailyRewards {
  None,
  Block,      // unlocks the next locked blocks
  Animal,     // unlocks the next locked pet
  Skin,       // unlocks the next locked clothes
  Craftable,  // gives one random craftable block, and its recipe
  NoAds,      // removes all ads
  Tickets,
  Coins,
  Resources  // the reward's count of each crafting material
};
DESCRIBE_ENUM(DailyRewards, None, Block, Animal, Skin, Craftable, NoAds, Tickets, Coins, Resources)

/// Gives the player `count` rewards of that kind, and returns pictures for ShowGifts. If nothing of
/// the kind is left to give, the player gets a few tickets instead.
Gifts GiveDailyReward(DailyRewards kind, int count);

/// Adds `count` of each crafting material to the inventory, but no tickets or quest items. Returns
/// false in an edition without materials.
bool GiveMaterials(int count);
