// Keeps track of each world's pets, and brings the chosen pet and other followers to the player.
#pragma once

#include "framework/managers/manager.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_container.h"
#include "player/player.h"
#include "ports/pets.h"

class PetManager : public Common::Managers::Manager, public Dunmarl::Pets {
 public:
  /// Lets the player talk to creatures that have a human figure but aren't people.
  bool talkWithMobs = false;
  DESCRIBE(PetManager, Manager, talkWithMobs)

  /// Returns an id that no pet of this world has had.
  int NewId();
  /// Makes the pet persistent: it is stored with its chunk from now on.
  void RegisterPet(Pettable& pet);
  /// Saves all pets of this world at once, so that a new one stays even if the player leaves the
  /// world unsaved.
  void SaveNow() const { module().SaveNow(); }
  /// Stops storing a pet that has gone wild.
  void UnregisterPet(Pettable& pet);
  /// Takes note of a pet that was restored from its record: the chosen pet becomes currentPet(). A
  /// pet that `wasChosen` when it was stored, but has been replaced since, is removed from the
  /// world.
  void OnRespawned(Pettable& pet, bool wasChosen);

  /// Makes `pet` the chosen pet. There is only one, so the former chosen pet is removed from the
  /// world.
  void Choose(Pettable& pet);
  /// The chosen pet's id; 0 if there is no chosen pet.
  int chosenId() const { return book_->chosen; }
  /// The chosen pet's kind, wherever it is; empty without a chosen pet.
  std::string ChosenKind() const;
  /// The chosen pet; null if there is none or its chunk isn't loaded.
  Pettable* currentPet() const { return currentPet_; }

  /// Brings a pet of that kind to the player and makes it the chosen one. It is one that the player
  /// has tamed, if there is any, and otherwise a new one.
  void Call(const std::string& kind);
  /// The records of all people who are the player's friends in this world.
  std::vector<STModule::Record> Friends() const;
  /// Brings the friend with that pet id to the player, to follow in addition to the chosen pet.
  void CallFriend(int id);
  /// Unlocks the tamed animal's kind in the list of pets, for all worlds.
  void TryToUnlockTamedPet(const Pettable& pet);

  bool DigUp(const Dunmarl::VoxelInfo& cell, engine::vec3 position) override;
  bool AskWhoComes() override;
  void ComeAlong() override;

  void Init() override {}
  void OnFrame() override;

 private:
  /// Finds a pet whose record matches, and respawns it if its chunk isn't loaded. Returns null if
  /// there is none.
  Pettable* Find(const std::function<bool(const STModule::Record&)>& matches) const;
  struct Book {
    int lastId = 0, chosen = 0;
    DESCRIBE(Book, void, lastId, chosen)
  };
  STModule& module() const;
  /// Respawns, next to the player, the following pets that were unloaded with their chunks.
  void BringFollowers(const Player& player);

  WorldRecord<Book> book_{"pets.book"};
  engine::Ref<Pettable> currentPet_;
  /// The kind of pet that was called while no world was loaded, and comes in the next world; empty
  /// if there is none.
  std::string calledKind_;
  /// The kind of the pet that followed the player into a gate to another world; empty if none did.
  std::string travellingKind_;
  /// The player who entered a gate to another world; null once he has left the old world.
  engine::Ref<Player> leavingPlayer_;
  double nextCheckTime_ = 0;
};
