#include "mobs/pets/pet_manager.h"

#include "engine/core/clock.h"
#include "mobs/pets/pets_list.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(PetManager)

using Dunmarl::Engine, Dunmarl::VoxelInfo;
using engine::vec3;

STModule& PetManager::module() const { return *Get<STManager>().Module("pets"); }

int PetManager::NewId() {
  ++book_->lastId;
  book_.Save();
  return book_->lastId;
}

void PetManager::Register(Pettable& pet) {
  auto& remembered = pet.Owner().GetOrAdd<STController>();
  remembered.prefabName = MobsContainer::PathOf(pet.KindName());
  module().Register(remembered);
}

void PetManager::Unregister(Pettable& pet) { engine::Destroy(pet.Owner().Get<STController>()); }

void PetManager::Returned(Pettable& pet, bool wasChosen) {
  if (pet.isSpecialPet()) currentPet_ = pet;
  // Another one was chosen while it was away.
  else if (wasChosen)
    pet.Owner().Get<STController>()->Leave(Leaving::Destroyed);
}

void PetManager::Choose(Pettable& pet) {
  const engine::Ref<Pettable> former = std::exchange(currentPet_, pet);
  book_->chosen = pet.id();
  book_.Save();
  if (former && former != &pet) former->Owner().Get<STController>()->Leave(Leaving::Destroyed);
}

/// Whoever follows the player and was left behind comes to him, wherever he is.
void PetManager::OnFrame() {
  constexpr double Interval = 2;
  const double now = engine::Clock::Time();
  const Player* player = Player::get();
  if (now < wakesAgain_ || !player) return;
  wakesAgain_ = now + Interval;
  if (const auto* chunk = Engine::PositionToChunk(player->Feet()); !chunk || !chunk->Spawned)
    return;
  for (engine::Object* pet : module().Return(Pettable::Follows))
    pet->SetPosition(Pettable::PlaceBeside(*player, *pet->Get<Mob>()));
}

// Searching

VoxelInfo PetManager::PlaceToDig(const Player& player, vec3 pet) {
  constexpr float Ahead = 10, Around = 5, Climbs = 6;
  vec3 place = player.Feet() + Ahead * player.Owner().Forward() +
               Around * engine::Random::InsideUnitSphere();
  place.y = pet.y + Climbs;
  const auto ground = Dunmarl::Standing::GroundBelow(place, static_cast<int>(2 * Climbs));
  return ground ? Engine::PositionToVoxelInfo(*ground - engine::Up * 0.5f) : VoxelInfo();
}

bool PetManager::DigUp(const VoxelInfo& cell, vec3 place) {
  for (Pettable* pet : engine::FindAll<Pettable>())
    if (pet->resourceCell() && pet->resourceCell() == cell) {
      pet->FindResource(place);
      return true;
    }
  return false;
}

// Choosing

void PetManager::Call(const std::string& kind) {
  const auto pet = MobsContainer::GetMobByName(kind);
  const Player* player = Player::get();
  MobsManager* mobs = MobsManager::get();
  if (!pet || !player || !mobs) return;
  if (Mob* mob = mobs->Spawn({.kind = pet, .place = player->Feet()})) {
    mob->Owner().SetPosition(Pettable::PlaceBeside(*player, *mob));
    mob->Owner().Get<Pettable>()->ForceTamed();
  }
}

void PetManager::TryToUnlockTamedPet(const Pettable& pet) {
  if (PetsList::Unlock(pet.KindName()) && Contains<ToastManager>())
    Get<ToastManager>().ShowToast("Unlocked new pet: " + pet.KindName() + "!");
}
