#include "nights/army_manager.h"

#include "combat/strike.h"
#include "common/core/random.h"
#include "crafting/crafting_manager.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "mobs/army/soldiers.h"
#include "mobs/spawning/mobs_manager.h"
#include "nights/survival_gameplay_state.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"
#include "sky/sun_controller.h"
#include "vehicles/vehicle_controller.h"
#include "vehicles/vehicle_craftable.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "worlds/storage/saved_world_manager.h"

namespace Gameplay {

using Common::Utils::Misc::Random;
using engine::vec3;
using TimeOfDay = GlobalSettings::TimeOfDay;

REGISTER_COMPONENT(ArmyManager)
REGISTER_COMPONENT(Recruit)

// The player's side

namespace {
void Tell(const char* key, const char* words) {
  using Common::Managers::Manager;
  Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(key, words),
                                         3);
}

/// It doesn't end in the world's id, as what goes when a world begins anew does.
std::string KeyOfSide() {
  using Common::Managers::Manager;
  return "army.faction:" + Manager::Get<SavedWorldManager>().GetCurrentWorld().uniqueId;
}
}  // namespace

const Faction* ArmyManager::chosen() const {
  const std::string name = engine::Store::GetText(KeyOfSide());
  for (const Faction* faction : {east.get(), west.get()})
    if (faction && faction->path == name) return faction;
  return nullptr;
}

void ArmyManager::SetFaction(Side side) {
  const auto& faction = side == Side::East ? east : west;
  if (!faction) return;
  engine::Store::Set(KeyOfSide(), faction->path);
  Get<CraftingManager>().LoadCraftableList();
}

std::string ArmyManager::Recipes() {
  const Faction* side = chosen();
  return side ? side->craftableList : std::string();
}

const Uniform* ArmyManager::UniformOf(bool enemies) {
  if (!east || !west) return nullptr;
  const bool isWest = chosen() == west.get();
  return &(isWest == enemies ? east : west)->uniform;
}

void ArmyManager::SetPlayerPosition(const Faction& faction) {
  constexpr float Above = 20;
  const auto* world = Dunmarl::Engine::EngineInstance.Get();
  if (!world) return;
  const auto ground = Dunmarl::Standing::GroundBelow(world->startPlayerPosition +
                                                     faction.playerPosition + Above * engine::Up);
  if (ground) Player::get()->SetDown(*ground);
}

const Craftable* ArmyManager::RecipeOfVehicle() const {
  const Faction* side = chosen();
  if (!side || !side->vehicleController) return nullptr;
  const auto& recipes = Get<CraftingManager>().GetCraftableList();
  const auto found =
      std::ranges::find(recipes, side->vehicleController, &Craftable::customCraftableObject);
  return found == recipes.end() ? nullptr : *found;
}

bool ArmyManager::HasVehicle() const {
  const Craftable* recipe = RecipeOfVehicle();
  return recipe && PlayerData::get().playerItems.GetCraftableCount(recipe->id) > 0;
}

/// He also has it in his bag, to call it again.
void ArmyManager::SpawnAndMountVehicle() {
  const Craftable* recipe = RecipeOfVehicle();
  if (!recipe) return;
  const auto* kind = recipe->customCraftableObject->Get<STController>();
  const auto* original = recipe->customCraftableObject->Get<VehicleController>();
  if (!kind || !original) return;
  if (!HasVehicle()) PlayerData::get().playerItems.AddCraftable(recipe->id, 1);
  const Player& player = *Player::get();
  if (const auto place = original->PlaceNear(player.Feet()))
    if (auto* own = VehicleCraftable::Bring(kind->PrefabName(), recipe->id, *place,
                                            player.Owner().Angles().y))
      own->VehicleActivate();
}

// His soldiers

bool ArmyManager::HasRoomForRecruit() const {
  const bool hasRoom = std::ssize(engine::FindAll<Soldier>()) < mostRecruits;
  if (!hasRoom) Tell("army.recruits.full", "Your squad is full.");
  return hasRoom;
}

bool ArmyManager::Recruit(engine::Object& person) {
  if (isRecruitSoldierEnabled && HasRoomForRecruit()) person.Add<Gameplay::Recruit>();
  return isRecruitSoldierEnabled;
}

void Recruit::OnStart() {
  using Common::Managers::Manager;
  if (!Manager::Contains<ArmyManager>()) return;
  const auto& soldiers = Manager::Get<ArmyManager>().friendlySoldiersTemplates;
  if (soldiers.empty()) return;
  const engine::Object& soldier =
      Combat::Appear(*Random(soldiers), Owner().Position(), Owner().Rotation());
  engine::Log::Info("Soldier ", soldier.Name(), " recruited. Fight well and be brave.");
  engine::Destroy(&Owner());
}

namespace {
/// A recruit in the player's hand.
class RecruitSpawnerEvents : public Dunmarl::OneTimeSpawnerEvents {
 public:
  DESCRIBE(RecruitSpawnerEvents, Dunmarl::OneTimeSpawnerEvents)

  bool OnBlockPlace(const Dunmarl::VoxelInfo& cell) override {
    using Common::Managers::Manager;
    if (Manager::Contains<ArmyManager>() && Manager::Get<ArmyManager>().HasRoomForRecruit())
      return OneTimeSpawnerEvents::OnBlockPlace(cell);
    cell.SetVoxel(0, true);
    return false;
  }

 protected:
  std::optional<vec3> FindPlace(const Dunmarl::VoxelInfo& cell) const override {
    return cell.Position() - engine::Up * 0.5f;
  }
};
REGISTER_COMPONENT(RecruitSpawnerEvents)
}  // namespace

// The others

TimeOfDay ArmyManager::SurvivalTimeOfDay() const {
  return SunController::IsNightNow() == fightAtNight ? TimeOfDay::NIGHT : TimeOfDay::MORNING;
}

void ArmyManager::OnFrame() {
  SurvivalManager::OnFrame();
  if (!SunController::Current() || !States::SurvivalGameplayState::IsSeen()) return;
  if (const Faction* side = *hasBegun_ || !Player::get() ? nullptr : chosen()) {
    hasBegun_.Save(true);
    SetPlayerPosition(*side);
    SpawnAndMountVehicle();
  }
  if (dayNightCycleLite && !nightActivated()) UpdateSpawning();
}

bool ArmyManager::IsWaveBeaten() const {
  return !dayNightCycleLite && SurvivalManager::IsWaveBeaten();
}
void ArmyManager::OnWaveBeaten() { Tell("army.victory", "Victory! They go home."); }

void ArmyManager::BeginAtDayOne() {
  garage_.Save({});
  SurvivalManager::BeginAtDayOne();
}

void ArmyManager::StartNight() {
  if (dayNightCycleLite) {
    nightActivated_ = true;
    StartSpawning();
    return;
  }
  const bool again = garage_->night == nights();
  if (!again) garage_.Save({nights(), HasVehicle()});
  SurvivalManager::StartNight();
  if (again && garage_->hadVehicle && !HasVehicle()) SpawnAndMountVehicle();
}

void ArmyManager::StartDay() {
  if (dayNightCycleLite) {
    StartSpawning();
    nightActivated_ = false;
    return;
  }
  for (Soldier* soldier : engine::FindAll<Soldier>())
    if (auto* health = soldier->Owner().Get<Health>(); !health->IsDead())
      health->SetHp(health->maxHp);  // they rest
  SurvivalManager::StartDay();
}

}  // namespace Gameplay
