#pragma once

#include "gifts/gift_flight.h"

/// What a day's box may hold; the settings name it by its number.
enum class DailyRewards {
  None,
  Block,      // the next blocks that would have to be unlocked
  Animal,     // the next pet
  Skin,       // the next clothes
  Craftable,  // a thing to place, and how it is made
  NoAds,      // nothing interrupts the game
  Tickets,
  Coins,
  Resources  // so many of each
};
DESCRIBE_ENUM(DailyRewards, None, Block, Animal, Skin, Craftable, NoAds, Tickets, Coins, Resources)

/// Gives the player so many. If there is none left that he lacks,
/// he gets tickets instead: no box is empty.
Gifts GiveDailyReward(DailyRewards kind, int count);

/// So many of each thing that one gathers for crafting. Tickets, and what somebody in the world
/// wishes for, are to be earned. False in a game without such things.
bool GiveMaterials(int count);
