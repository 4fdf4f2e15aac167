/*
 * Keeps pets in two places: the records of the "pets" module, and a small book with the last id
 * given out and the id of the chosen pet. A pet may be spawned or exist only as a record, so Find
 * tries the spawned ones first and then respawns one from its record. Call and ComeAlong leave a
 * kind in calledKind_ or travellingKind_ if the pet has to wait for another world, and the
 * periodic check in OnFrame completes the request.
 */
#include "mobs/pets/pet_manager.h"

#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "mobs/following.h"
#include "mobs/pets/change_pet_state.h"
#include "mobs/pets/pet_unlocked_notification.h"
#include "mobs/pets/pets_list.h"
#include "mobs/pets_settings_module.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(PetManager)

namespace {
constexpr double CheckInterval = 2;  // seconds between checks for pets that were left behind
}  // namespace

using Dunmarl::Engine, Dunmarl::VoxelInfo;
using engine::vec3;

STModule& PetManager::module() const { return *Get<STManager>().Module("pets"); }

// The first id is 1, because 0 stands for "no pet". The book is saved before the id is handed out.
int PetManager::NewId() {
  ++book_->lastId;
  book_.Save();
  return book_->lastId;
}

// The template's path is stored with the pet; KindOf and Friends later derive the pet's kind from
// it.
void PetManager::RegisterPet(Pettable& pet) {
  auto& remembered = pet.Owner().GetOrAdd<STController>();
  remembered.prefabName = MobsContainer::PathOf(pet.KindName());
  module().Register(remembered);
}

void PetManager::UnregisterPet(Pettable& pet) { engine::Destroy(pet.Owner().Get<STController>()); }

void PetManager::OnRespawned(Pettable& pet, bool wasChosen) {
  if (pet.isSpecialPet()) currentPet_ = pet;
  // The player chose another pet while this one was in an unloaded chunk, so this one is removed.
  else if (wasChosen)
    pet.Owner().Get<STController>()->Leave(Leaving::Destroyed);
}

// The former pet leaves only after the new id is saved, and not if `pet` was the chosen one
// already. If the former pet's chunk isn't loaded, currentPet_ is null here, and OnRespawned
// removes that pet when it comes back.
void PetManager::Choose(Pettable& pet) {
  const engine::Ref<Pettable> former = std::exchange(currentPet_, pet);
  book_->chosen = pet.id();
  book_.Save();
  if (former && former != &pet) former->Owner().Get<STController>()->Leave(Leaving::Destroyed);
}

// Searches the records instead of asking currentPet_, which is null while the pet's chunk isn't
// loaded.
std::string PetManager::ChosenKind() const {
  for (const auto& stored : module().AllRecords())
    if (const auto record = STModule::Record::FromSerializableSettings(stored);
        PetRecords::IdOf(record) == chosenId())
      return PetRecords::KindOf(record);
  return {};
}

void PetManager::BringFollowers(const Player& player) {
  // Followers stay stored while the player can't be reached; the next check in OnFrame tries
  // again.
  if (!module().IsAway(PetRecords::Follows) || !CanBeReached(player)) return;
  for (engine::Object* pet : module().Return(PetRecords::Follows))
    BringToPlayer(*pet->Get<Mob>(), player);
}

void PetManager::OnFrame() {
  const double now = engine::Clock::Time();
  const Player* player = Player::get();
  if (now < nextCheckTime_ || !player) return;
  nextCheckTime_ = now + CheckInterval;
  // Returning here leaves calledKind_ and travellingKind_ as they are, so the requests wait until
  // the chunk below the player has spawned.
  if (const auto* chunk = Engine::PositionToChunk(player->Feet()); !chunk || !chunk->Spawned)
    return;
  BringFollowers(*player);
  // The field is emptied before Call runs, because Call may fill it again.
  if (!calledKind_.empty()) Call(std::exchange(calledKind_, ""));
  const std::string kind = std::exchange(travellingKind_, "");
  // If the old player object still exists, the player closed the gate's list of worlds and stayed.
  const bool stayed = std::exchange(leavingPlayer_, nullptr);
  // Only the kind travels, so Call looks for a pet of that kind in the new world or creates one.
  // The fields are already cleared, so a trip that was called off has no effect later.
  if (!kind.empty() && !stayed && !currentPet_) Call(kind);
}

void PetManager::ComeAlong() {
  leavingPlayer_ = Player::get();
  // Gives the player time to leave: at time 100, the next check comes no earlier than 102. A check
  // right now would find the old player object, take it for a stay and drop travellingKind_.
  nextCheckTime_ = engine::Clock::Time() + CheckInterval;
  // Followers are fetched before currentPet_ is read, because the chosen pet may be among them.
  if (leavingPlayer_) BringFollowers(*leavingPlayer_);
  if (currentPet_ && currentPet_->following()) travellingKind_ = currentPet_->KindName();
}

// Dig spots

bool PetManager::DigUp(const VoxelInfo& cell, vec3 position) {
  for (Pettable* pet : engine::FindAll<Pettable>())
    if (pet->resourceCell() && pet->resourceCell() == cell) {
      // Only the first pet that has this cell finds the resource.
      pet->FindResource(position);
      return true;
    }
  return false;
}

// Choosing

Pettable* PetManager::Find(const std::function<bool(const STModule::Record&)>& matches) const {
  for (Pettable* pet : engine::FindAll<Pettable>())
    if (pet->tamed() && matches(module().Save(*pet->Owner().Get<STController>()))) return pet;
  bool found = false;
  // Once `found` is true, the predicate rejects the remaining records, so at most one pet is
  // respawned.
  const auto respawned = module().Return([&](const auto& record) {
    return !found && (found = matches(STModule::Record::FromSerializableSettings(record)));
  });
  return respawned.empty() ? nullptr : respawned[0]->Get<Pettable>();
}

void PetManager::Call(const std::string& kind) {
  const auto creature = MobsContainer::GetMobByName(kind);
  const Player* player = Player::get();
  MobsManager* mobs = MobsManager::get();
  if (!creature) return;
  // While no world is loaded, the chosen pet is remembered, and comes to the player in the next
  // world.
  if (!player || !mobs || !Get<SavedWorldManager>().GetLoadedWorld()) {
    calledKind_ = kind;
    return;
  }
  // A former chosen pet that has been replaced is skipped, because OnRespawned would remove it
  // from the world.
  Pettable* pet = Find([&](const auto& record) {
    return PetRecords::KindOf(record) == kind && !PetRecords::WasReplaced(record, chosenId());
  });
  if (!pet) pet = engine::Instantiate(*creature, &mobs->Owner()).Get<Pettable>();
  if (!pet) return;
  Mob& mob = *pet->Owner().Get<Mob>();
  mobs->Adopt(mob);
  if (!mob.IsRidden()) BringToPlayer(mob, *player, Beside::InView);
  pet->ForceTamed();
  module().SaveNow();  // saved at once, because the game may be about to close
}

std::vector<STModule::Record> PetManager::Friends() const {
  std::vector<STModule::Record> friends;
  for (const auto& stored : module().AllRecords()) {
    const auto record = STModule::Record::FromSerializableSettings(stored);
    // A record holds only the template's path, so the template is loaded to see whether it is a
    // person. Records whose template can't be loaded are left out.
    const auto kind = engine::Load<engine::Template>(record.GetString(STModule::NAME, ""));
    if (kind && kind->Get<HumanMob>()) friends.push_back(record);
  }
  return friends;
}

void PetManager::CallFriend(int id) {
  const Player* player = Player::get();
  // Unlike Call, this doesn't remember the request for the next world.
  if (!player || !Get<SavedWorldManager>().GetLoadedWorld()) return;
  Pettable* pettable = Find([id](const auto& record) { return PetRecords::IdOf(record) == id; });
  if (!pettable) return;
  BringToPlayer(*pettable->person(), *player, Beside::InView);
  if (!pettable->following()) pettable->MoveModeChange();
  module().SaveNow();
}

void PetManager::TryToUnlockTamedPet(const Pettable& pet) { PetsList::Unlock(pet.KindName()); }

bool PetManager::AskWhoComes() {
  using States::ChangePetState;
  auto& screens = Get<Common::Managers::StateMachineManager>();
  // Returns false without changing the screen if pets are disabled or the state machine doesn't
  // have this screen.
  if (!Gameplay::ModelManager::Of<Common::Managers::PetsSettingsModule>().GetPetsEnabled() ||
      !screens.ContainsState(engine::Type::Of<ChangePetState>()))
    return false;
  screens.SetState<ChangePetState>();
  return true;
}
