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
  int index = 0;  // the pet's position in the list of pets; its unlock is saved under this index
  /// LOCKED pets are unlocked by watching video ads, HIDDEN ones by taming such an animal.
  enum class Status { UNLOCKED, LOCKED, HIDDEN } status = Status::LOCKED;
  /// The number of video ads still to watch until a LOCKED pet is unlocked; 0 or less means none.
  int videosNeeded = 0;

  const std::string& KindName() const { return kind->Prototype().Name(); }
};
/// All kinds of pets, sorted by their `listOrder`. Unlocks are stored by index, so new kinds belong
/// at the end.
std::vector<Pets> All();
/// The translated display name of a kind of pet.
std::string TitleOf(const std::string& kind);
std::shared_ptr<engine::Sprite> FaceOf(const HumanMob& person);

/// Unlocks a kind of pet for good. A notification tells the player, unless that pet was available
/// already.
void Unlock(const std::string& kind);
/// Unlocks, as a gift, the first pet that still needs video ads. Returns the name of its kind;
/// empty if there is no such pet.
std::string UnlockNext();
void OnVideoWatched();
/// Unlocks every pet without a notification. The developers' panel uses it.
void UnlockAll();

}  // namespace PetsList
