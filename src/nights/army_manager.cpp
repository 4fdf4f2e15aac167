/*
 * Runs a survival game between two armies, of which the player joins one. The chosen side is kept
 * in the store under a key of the world, and the uniforms, recipes and vehicle are derived from it
 * on demand. OnFrame sets up the start once a side is known, after which StartNight and StartDay
 * frame each fight on top of SurvivalManager. With dayNightCycleLite both of them only restart the
 * spawning, and no wave counts as beaten. Recruits become soldiers through a component that
 * replaces its owner.
 */
#include "nights/army_manager.h"

#include "combat/strike.h"
#include "combat/survival/survival_rank_manager.h"
#include "common/core/fill_in.h"
#include "common/core/random.h"
#include "crafting/crafting_manager.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "mobs/army/soldiers.h"
#include "mobs/spawning/mobs_manager.h"
#include "nights/own_vehicle.h"
#include "nights/survival_gameplay_state.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"
#include "sky/sun_controller.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "worlds/storage/saved_world_manager.h"

namespace Gameplay {

using Common::Managers::SurvivalRankManager, Common::Managers::TranslationsManager;
using Common::Utils::Misc::Random;
using engine::vec3;
using TimeOfDay = GlobalSettings::TimeOfDay;

REGISTER_COMPONENT(ArmyManager)
REGISTER_COMPONENT(Recruit)

// The player's side

namespace {
/// This key survives "Restart". SavedWorldManager::DeleteWorld deletes it.
std::string FactionKey() {
  return Common::Managers::Manager::Get<SavedWorldManager>().GetCurrentWorld().uniqueId +
         ".faction";
}
}  // namespace

const Faction* ArmyManager::chosen() const {
  // SetFaction stores just the last part of the path, so a faction is found again only if it lies
  // directly in "Factions/". The result is null if neither side matches, and callers have to
  // expect that.
  const std::string path = "Factions/" + engine::Store::GetText(FactionKey());
  for (const Faction* faction : {east.get(), west.get()})
    if (faction && faction->path == path) return faction;
  return nullptr;
}

void ArmyManager::SetFaction(Side side) {
  const auto& faction = side == Side::East ? east : west;
  if (!faction) return;
  engine::Store::Set(FactionKey(), faction->path.substr(faction->path.rfind('/') + 1));
  // The key has to be stored first, because Recipes() reads the side from it.
  Get<CraftingManager>().LoadCraftableList();
}

std::string ArmyManager::Recipes() {
  const Faction* side = chosen();
  return side ? side->craftableList : std::string();
}

const Uniform* ArmyManager::UniformOf(bool enemies) {
  if (!east || !west) return nullptr;
  // For a player in the west, enemies get the east's uniform and friends the west's. Without a
  // chosen side the player counts as east.
  const bool isWest = chosen() == west.get();
  return &(isWest == enemies ? east : west)->uniform;
}

void ArmyManager::SetPlayerPosition(const Faction& faction) {
  // The ground is searched downwards from this many units above the start position.
  constexpr float Above = 20;
  const auto* world = Dunmarl::Engine::EngineInstance.Get();
  if (!world) return;
  const auto ground = Dunmarl::Standing::GroundBelow(world->startPlayerPosition +
                                                     faction.playerPosition + Above * engine::Up);
  // Where no ground is found, the player stays where he is.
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

void ArmyManager::SpawnAndMountVehicle(float hitPoints) {
  const Craftable* recipe = RecipeOfVehicle();
  const auto* original = recipe ? recipe->customCraftableObject->Get<VehicleController>() : nullptr;
  if (!original) return;
  const OwnVehicle vehicle(recipe);
  // Comes before the search for a free place, so it is done even where there is no room to bring
  // the vehicle.
  vehicle.AddToInventory();
  const Player& player = *Player::get();
  const auto position = original->FreePositionNear(player.Feet());
  auto* spawned =
      position ? vehicle.Bring(*position, player.Owner().Angles().y, hitPoints) : nullptr;
  if (!spawned) return;
  // The player was moved out of the vehicle, but it may still count him as its driver.
  spawned->StopUsing();
  spawned->VehicleActivate();
}

// Recruits

bool ArmyManager::HasRoomForRecruit() const {
  // With mostRecruits at 4, the fourth soldier is let in and the fifth is refused.
  const bool hasRoom = std::ssize(engine::FindAll<Soldier>()) < mostRecruits;
  if (!hasRoom) Tell(TranslationsManager::GetText("army.recruits.full", "Your squad is full."));
  return hasRoom;
}

bool ArmyManager::Recruit(engine::Object& person) {
  if (isRecruitSoldierEnabled && HasRoomForRecruit()) person.Add<Gameplay::Recruit>();
  // Tells whether recruiting is enabled, not whether it worked: a full squad also gives true, and
  // the person then stays as he was.
  return isRecruitSoldierEnabled;
}

void Recruit::OnStart() {
  using Common::Managers::Manager;
  if (!Manager::Contains<ArmyManager>()) return;
  const auto& soldiers = Manager::Get<ArmyManager>().friendlySoldiersTemplates;
  if (soldiers.empty()) return;
  // The soldier takes over the place and rotation of the person, who is destroyed only afterwards.
  // The returns above leave the person in the world.
  const engine::Object& soldier =
      Combat::Spawn(*Random(soldiers), Owner().Position(), Owner().Rotation());
  engine::Log::Info("Soldier ", soldier.Name(), " recruited. Fight well and be brave.");
  engine::Destroy(&Owner());
  // Saved at once, so that a recruit who was paid for stays even if the world is left unsaved.
  if (STModule* recruits = Manager::Get<STManager>().Module("recruits")) recruits->SaveNow();
}

namespace {
/// The block that places a recruit, unless the squad is full.
class RecruitSpawnerEvents : public Dunmarl::OneTimeSpawnerEvents {
 public:
  DESCRIBE(RecruitSpawnerEvents, Dunmarl::OneTimeSpawnerEvents)

  bool OnBlockPlace(const Dunmarl::VoxelInfo& cell) override {
    using Common::Managers::Manager;
    if (Manager::Contains<ArmyManager>() && Manager::Get<ArmyManager>().HasRoomForRecruit())
      return OneTimeSpawnerEvents::OnBlockPlace(cell);
    // Clears the block here, since the base class, which handles the other case, isn't called for
    // a full squad.
    cell.SetVoxel(0, true);
    return false;
  }

 protected:
  std::optional<vec3> FindSpawnPosition(const Dunmarl::VoxelInfo& cell) const override {
    return cell.Position() - engine::Up * 0.5f;
  }
};
REGISTER_COMPONENT(RecruitSpawnerEvents)
}  // namespace

// The fights

TimeOfDay ArmyManager::SurvivalTimeOfDay() const {
  // With fightAtNight the night counts as NIGHT; without it the day does, so the fights move to
  // daylight.
  return SunController::IsNightNow() == fightAtNight ? TimeOfDay::NIGHT : TimeOfDay::MORNING;
}

void ArmyManager::OnFrame() {
  SurvivalManager::OnFrame();
  if (!SunController::Current() || !States::SurvivalGameplayState::IsSeen()) return;
  // Tried in each frame until there is both a player and a chosen side. The flag is saved before
  // the setup, so that it happens once per game and not again after loading.
  if (const Faction* side = *hasBegun_ || !Player::get() ? nullptr : chosen()) {
    hasBegun_.Save(true);
    SetPlayerPosition(*side);
    SpawnAndMountVehicle(OwnVehicle::FullHealth);
  }
  // In this mode StartDay starts spawning too, so it is driven from here while no night is active.
  if (dayNightCycleLite && !nightActivated()) UpdateSpawning();
}

bool ArmyManager::IsWaveBeaten() const {
  return !dayNightCycleLite && SurvivalManager::IsWaveBeaten();
}

void ArmyManager::OnWaveBeaten() {
  constexpr float Seconds = 5;
  std::string text = TranslationsManager::GetText("army.victory", "Victory! They go home.");
  if (Contains<SurvivalRankManager>())
    text += "\n" + Common::Utils::FillIn(
                       TranslationsManager::GetText("army.victory.points",
                                                    "You get {0} {point|points} for your rank."),
                       int(Get<SurvivalRankManager>().currentPoints() - pointsAtDusk_));
  Get<ToastManager>().ShowToast(text, Seconds);
}

PlayerDeath::Message ArmyManager::KilledMessage() const {
  return {"gameover.died.army", "The other army killed you"};
}

void ArmyManager::RestartAtDayOne() {
  garage_.Save({});
  // Lets OnFrame place the player and bring a vehicle again. The garage is emptied too, so that
  // the first night records the vehicle afresh.
  hasBegun_.Save(false);
  SurvivalManager::RestartAtDayOne();
}

void ArmyManager::StartNight() {
  if (dayNightCycleLite) {
    nightActivated_ = true;
    StartSpawning();
    return;
  }
  const float hitPoints = OwnVehicle(RecipeOfVehicle()).HitPoints();
  // Recorded once per night number, so starting the same night again keeps the hit points from its
  // first start.
  if (garage_->night != nights()) garage_.Save({nights(), hitPoints});
  if (Contains<SurvivalRankManager>()) pointsAtDusk_ = Get<SurvivalRankManager>().currentPoints();
  SurvivalManager::StartNight();
  // If the vehicle had 80 hit points when this night first started and has 30 when it starts
  // again, it is brought back with 80. On the first start both numbers are equal and nothing
  // happens.
  if (hitPoints < garage_->hitPoints) SpawnAndMountVehicle(garage_->hitPoints);
}

void ArmyManager::StartDay() {
  if (dayNightCycleLite) {
    StartSpawning();
    // From here until the next StartNight, OnFrame updates the spawning.
    nightActivated_ = false;
    return;
  }
  // Survivors begin the day with full health. The dead are skipped, as new hit points would clash
  // with their death.
  for (Soldier* soldier : engine::FindAll<Soldier>())
    if (auto* health = soldier->Owner().Get<Health>(); !health->IsDead())
      health->SetHp(health->maxHp);
  SurvivalManager::StartDay();
}

}  // namespace Gameplay
