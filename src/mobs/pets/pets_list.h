// The kinds of pets that the player can choose from, in all worlds: each kind of animal that has a
// Pettable. People are friends, each for himself: PetManager::Friends.
#pragma once

#include "mobs/human_mob.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_container.h"

namespace PetsList {

struct Pets {
  MobsContainer::Kind kind;
  const Pettable* pet;
  enum class Status { UNLOCKED, LOCKED, HIDDEN } status;  // by videos; until one is tamed
  int videosNeeded;                                       // 0 or less: none

  const std::string& KindName() const { return kind->Prototype().Name(); }
};
/// By their `listOrder`.
std::vector<Pets> All();
/// As the player reads it.
std::string TitleOf(const std::string& kind);
std::shared_ptr<engine::Sprite> FaceOf(const HumanMob& person);

/// A notice tells the player. False if it was so already.
bool Unlock(const std::string& kind);
/// The next one that the player would have to wait for. Its kind; empty if there is none.
std::string UnlockNext();
void OnVideoWatched();
/// Without a word: for developers.
void UnlockAll();

}  // namespace PetsList
