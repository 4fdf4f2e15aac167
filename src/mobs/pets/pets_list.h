// The catalogue of pets that the player can choose from, shared by all worlds. It has an entry for
// each kind of animal with a Pettable that can follow. People are not in it; see
// PetManager::Friends.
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
  /// The videos still to watch until a LOCKED entry opens; 0 or less means none.
  int videosNeeded = 0;

  const std::string& KindName() const { return kind->Prototype().Name(); }
};
/// All entries, sorted by their `listOrder`. Unlocks are stored by index, so new kinds belong at
/// the end.
std::vector<Pets> All();
/// The kind's translated display name.
std::string TitleOf(const std::string& kind);
std::shared_ptr<engine::Sprite> FaceOf(const HumanMob& person);

/// Unlocks the kind for good. A notice tells the player, unless it could be chosen before.
void Unlock(const std::string& kind);
/// Unlocks the first entry that still needs videos, as a gift. Returns its kind; empty if there is
/// none.
std::string UnlockNext();
void OnVideoWatched();
/// Unlocks every entry without a notice. The developers' panel uses it.
void UnlockAll();

}  // namespace PetsList
