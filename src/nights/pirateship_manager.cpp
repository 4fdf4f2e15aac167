#include "nights/pirateship_manager.h"

#include "combat/ship_damage.h"
#include "engine/core/clock.h"
#include "framework/config/translations_manager.h"
#include "mobs/pirates/sea_chart.h"
#include "mobs/pirates/ship_enemy.h"
#include "nights/survival_gameplay_state.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "sky/sun_controller.h"
#include "vehicles/hover_force.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/core/engine.h"

namespace Gameplay {

using engine::vec3;
using TimeOfDay = GlobalSettings::TimeOfDay;
constexpr auto GetText = Common::Managers::TranslationsManager::GetText;

REGISTER_COMPONENT(PirateshipManager)

// The hours of the raid

bool PirateshipManager::IsRaidTime() const {
  const SunController* sun = SunController::Current();
  return sun && sun->currentTimeOfDay() >= comeFrom && sun->currentTimeOfDay() < comeUntil;
}

TimeOfDay PirateshipManager::SurvivalTimeOfDay() const {
  return IsRaidTime() && !harbour_->isPeaceful ? TimeOfDay::NIGHT : TimeOfDay::MORNING;
}

SurvivalManager::Hours PirateshipManager::PhaseHours(const SunController& /*sun*/) const {
  // Fractions of a day. The player is warned `WarningTime` before a raid. The time between two
  // raids ends `Before` the next raid, so that its end differs from its beginning.
  constexpr float WarningTime = 0.06f, Before = 0.001f;
  if (SurvivalTimeOfDay() == TimeOfDay::NIGHT)
    return {comeFrom, comeUntil - WarningTime, comeUntil};
  return {comeFrom, comeFrom - WarningTime, comeFrom - Before};  // the time between two raids
}

std::string PirateshipManager::PhaseTitle() const {
  if (nightActivated_) return GetText("pirates.come", "Pirates! Man the cannons!");
  return harbour_->isPeaceful
             ? GetText("pirates.gone", "The sea is yours. Time to mend and to build!")
             : GetText("pirates.dusk", "It gets dark, and the last pirates sail home.");
}
std::string PirateshipManager::PhaseName() const {
  return nightActivated_ ? GetText("pirates.raid", "Raid {0}") : GetText("nights.day", "Day {0}");
}
std::string PirateshipManager::Warning() const {
  return GetText("pirates.near", "Sails on the horizon!");
}

PlayerDeath::Message PirateshipManager::KilledMessage() const {
  return {"gameover.died.pirates", "Pirates killed you"};
}

void PirateshipManager::OnFrame() {
  SurvivalManager::OnFrame();
  if (!States::SurvivalGameplayState::IsSeen())
    return;  // until play is shown, the sun may not have the world's time of day
  if (!IsRaidTime() && harbour_->isPeaceful) SetPeaceful(false);
  MoorShipIfDue();
}

void PirateshipManager::OnWaveBeaten() { SetPeaceful(true); }

void PirateshipManager::RestartAtDayOne() {
  harbour_.Save({});
  SurvivalManager::RestartAtDayOne();
}

void PirateshipManager::SetPeaceful(bool peaceful) {
  harbour_->isPeaceful = peaceful;
  harbour_.Save();
}

// The player's ship

namespace {
bool IsAtSea(const Player& player) {
  constexpr float Height = 3;  // units above the water; he may be where he sat on board
  return WaterBelow(player.Owner().Position(), Height).has_value();
}
}  // namespace

OwnVehicle PirateshipManager::Ship() const {
  return OwnVehicle(CraftingCatalogue::get().GetCraftable(firstShip));
}

/// Brings the player's ship if it is due. It isn't before the sea around the player is loaded.
void PirateshipManager::MoorShipIfDue() {
  // Seconds between two attempts to place the ship.
  constexpr double Interval = 0.5;
  const double now = engine::Clock::Time();
  const auto* chunks = Dunmarl::Engine::ChunkManagerInstance.Get();
  if (now < nextMooringTime_ || harbour_->hasShip || !chunks || chunks->SpawningChunks()) return;
  nextMooringTime_ = now + Interval;
  Player* player = Player::get();
  const auto position = SeaChart::Current().PositionNearPlayer();
  if (!player || !position) return;
  const vec3 offset = *position - player->Feet();
  const float yaw = glm::degrees(std::atan2(offset.x, offset.z)) + 90;  // its side faces the player
  const bool returns = harbour_->hitPoints > 0;
  auto* ship = Ship().Bring(*position, yaw, returns ? harbour_->hitPoints : OwnVehicle::FullHealth);
  if (!ship) return;
  Ship().AddToInventory();
  harbour_->hasShip = true;
  harbour_.Save();
  // The wreck may still be sinking at the same place.
  constexpr float Length = 15;  // of a ship, in units
  for (const auto* wreck : engine::FindAll<SinkingShip>())
    if (glm::distance(wreck->Owner().Position(), *position) < Length)
      engine::Destroy(&wreck->Owner());
  // A player in the sea would have no way out of it; one on land sees where the ship is.
  if (IsAtSea(*player)) return ship->VehicleActivate();
  if (returns) player->SetDown(player->Owner().Position(), yaw - 90);
}

/// Lets MoorShipIfDue bring the ship as it was when the raid began, unless it had sunk before.
void PirateshipManager::BringShipBack() {
  if (harbour_->hitPoints > 0) harbour_->hasShip = false;
}

void PirateshipManager::OnGotUp() {
  if (Ship().HitPoints() > 0 && !IsAtSea(*Player::get())) return;
  BringShipBack();
  harbour_.Save();
}

void PirateshipManager::StartNight() {
  if (harbour_->fights != nights()) {
    harbour_->fights = nights();
    harbour_->hitPoints = Ship().HitPoints();
  } else {
    BringShipBack();
  }
  harbour_.Save();
  DestroyEnemyMobs();  // in case a pirate ship hasn't found its way home since the last raid
  SurvivalManager::StartNight();
}

void PirateshipManager::DismissEnemies() {
  for (auto* ship : engine::FindAll<ShipEnemy>()) ship->SailHome();
}

std::optional<vec3> PirateshipManager::GetSpawnPosition(const engine::Template& /*monster*/) const {
  return SeaChart::Current().SpawnPosition(spawnRadiusMin, spawnRadiusMax);
}

}  // namespace Gameplay
