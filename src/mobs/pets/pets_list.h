// The kinds of pets that the player can choose from, in all worlds: each kind of animal that has a
// Pettable. People are friends, each for himself: PetManager::Friends.
#pragma once

#include "mobs/human_mob.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_container.h"

namespace PetsList {

struct Pets {
  MobsContainer::Kind kind;
  const Pettable* pet = nullptr;
  int index = 0;  // its place in the list, under which the store remembers that it is unlocked
  /// LOCKED entries are unlocked by videos, HIDDEN ones by taming such an animal.
  enum class Status { UNLOCKED, LOCKED, HIDDEN } status = Status::LOCKED;
  int videosNeeded = 0;  // still to be watched; 0 or less means none

  const std::string& KindName() const { return kind->Prototype().Name(); }
};
/// By their `listOrder`.
std::vector<Pets> All();
/// As the player reads it.
std::string TitleOf(const std::string& kind);
std::shared_ptr<engine::Sprite> FaceOf(const HumanMob& person);

/// Unlocks the kind for good. A notice tells the player, unless it could be chosen before.
void Unlock(const std::string& kind);
/// The next one that the player would have to wait for. Its kind; empty if there is none.
std::string UnlockNext();
void OnVideoWatched();
/// Without a word: for developers.
void UnlockAll();

}  // namespace PetsList
