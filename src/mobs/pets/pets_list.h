// The kinds of pets that the player can choose from, in all worlds: each kind of creature that has
// a Pettable.
#pragma once

#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_container.h"

namespace PetsList {

struct Pets {
  MobsContainer::Kind kind;
  const Pettable* pet;
  enum class Status { UNLOCKED, LOCKED, HIDDEN } status;  // by videos; until one is tamed
  int videosNeeded;                                       // 0 or less: none
};
/// By their `listOrder`.
std::vector<Pets> All();

/// False if it was so already.
bool Unlock(const std::string& kind);
void OnVideoWatched();

}  // namespace PetsList
