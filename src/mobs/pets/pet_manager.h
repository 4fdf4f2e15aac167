// Keeps the pets of each world, and knows which kinds the player may choose from.
#pragma once

#include "framework/managers/manager.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_container.h"
#include "player/player.h"
#include "ports/pets.h"

class PetManager : public Common::Managers::Manager, public Dunmarl::Pets {
 public:
  DESCRIBE(PetManager, Manager)

  // Pets call these.
  int NewId();
  /// From now on it is remembered.
  void RegisterPet(Pettable& pet);
  /// It is wild again, or nobody's.
  void UnregisterPet(Pettable& pet);
  void Returned(Pettable& pet, bool wasChosen);

  /// The chosen pet: there is one at a time. Another one takes its place, and it is gone.
  void Choose(Pettable& pet);
  /// 0 without one.
  int chosenId() const { return book_->chosen; }
  /// The chosen pet's kind, wherever it is; empty without a chosen pet.
  std::string ChosenKind() const;
  /// None while it isn't in the loaded land.
  Pettable* currentPet() const { return currentPet_; }

  /// One of that kind comes to the player, and is his chosen pet: his own, if he has tamed one.
  void Call(const std::string& kind);
  /// People who are his friends in this world, as they are remembered.
  std::vector<STModule::Record> Friends() const;
  /// By his id. He comes besides the chosen pet.
  void CallFriend(int id);
  /// Whoever has tamed an animal may choose its kind from now on, in all worlds.
  void TryToUnlockTamedPet(const Pettable& pet);

  /// A place in view where something may be found; none if the ground there is no meadow.
  static Dunmarl::VoxelInfo PlaceToDig(const Player& player, engine::vec3 pet);
  bool DigUp(const Dunmarl::VoxelInfo& cell, engine::vec3 place) override;
  bool AskWhoComes() override;
  void ComeAlong() override;

  void Init() override {}
  void OnFrame() override;

 private:
  /// A tame one, wherever it waits.
  Pettable* Find(const std::function<bool(const STModule::Record&)>& isIt) const;
  struct Book {
    int lastId = 0, chosen = 0;
    DESCRIBE(Book, void, lastId, chosen)
  };
  STModule& module() const;
  /// Whoever follows the player and was left behind comes to him, wherever he is.
  void BringFollowers(const Player& player);

  WorldRecord<Book> book_{"pets.book"};
  engine::Ref<Pettable> currentPet_;
  std::string calledKind_;             // chosen in a menu while the world was being left
  std::string travellingKind_;         // of the pet that followed the player into a gate
  engine::Ref<Player> leavingPlayer_;  // becomes null once the player has really left that world
  double wakesAgain_ = 0;
};
