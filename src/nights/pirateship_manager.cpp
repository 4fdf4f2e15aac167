#include "nights/pirateship_manager.h"

#include "engine/core/clock.h"
#include "framework/config/translations_manager.h"
#include "mobs/pirates/sea_chart.h"
#include "nights/survival_gameplay_state.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "sky/sun_controller.h"
#include "vehicles/vehicle_controller.h"
#include "vehicles/vehicle_craftable.h"
#include "voxel/core/engine.h"

namespace Gameplay {

using engine::vec3;
using TimeOfDay = GlobalSettings::TimeOfDay;
constexpr auto GetText = Common::Managers::TranslationsManager::GetText;

REGISTER_COMPONENT(PirateshipManager)

// Their hours

bool PirateshipManager::IsTheirHour() const {
  const SunController* sun = SunController::Current();
  return sun && sun->currentTimeOfDay() >= comeFrom && sun->currentTimeOfDay() < comeUntil;
}

TimeOfDay PirateshipManager::SurvivalTimeOfDay() const {
  return IsTheirHour() && !harbour_->isPeaceful ? TimeOfDay::NIGHT : TimeOfDay::MORNING;
}

SurvivalManager::Hours PirateshipManager::PhaseHours(const SunController& /*sun*/) const {
  constexpr float Warned = 0.06f, Before = 0.001f;
  if (SurvivalTimeOfDay() == TimeOfDay::NIGHT) return {comeFrom, comeUntil - Warned, comeUntil};
  return {comeFrom, comeFrom - Warned, comeFrom - Before};  // the day before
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

void PirateshipManager::OnFrame() {
  SurvivalManager::OnFrame();
  if (!States::SurvivalGameplayState::IsSeen()) return;  // the clock isn't that of the world yet
  if (!IsTheirHour() && harbour_->isPeaceful) SetPeaceful(false);
  MoorShip();
}

void PirateshipManager::OnWaveBeaten() { SetPeaceful(true); }

void PirateshipManager::BeginAtDayOne() {
  harbour_.Save({});
  SurvivalManager::BeginAtDayOne();
}

void PirateshipManager::SetPeaceful(bool peaceful) {
  harbour_->isPeaceful = peaceful;
  harbour_.Save();
}

// Ships

std::string PirateshipManager::KindOfShip() const {
  const Craftable* recipe = CraftingCatalogue::get().GetCraftable(firstShip);
  const auto* kind = recipe && recipe->customCraftableObject
                         ? recipe->customCraftableObject->Get<STController>()
                         : nullptr;
  return kind ? kind->PrefabName() : "";
}

/// One that lies far away counts as whole.
float PirateshipManager::HitPointsOfShip() const {
  constexpr float Whole = 1000;
  const std::string kind = KindOfShip();
  for (const auto* thing : engine::FindAll<STController>())
    if (const auto* hull = thing->Owner().Get<Health>(); hull && thing->PrefabName() == kind)
      return hull->hp();
  return Whole;
}

/// As soon as there is sea around him.
void PirateshipManager::MoorShip() {
  constexpr double Interval = 0.5;
  const double now = engine::Clock::Time();
  const auto* chunks = Dunmarl::Engine::ChunkManagerInstance.Get();
  if (now < looksAgain_ || harbour_->hasShip || !chunks || chunks->SpawningChunks()) return;
  looksAgain_ = now + Interval;
  const Player* player = Player::get();
  const std::string kind = KindOfShip();
  const auto place = SeaChart::Now().Mooring();
  if (!player || kind.empty() || !place) return;
  const vec3 way = *place - player->Feet();  // he sees its side
  const float yaw = glm::degrees(std::atan2(way.x, way.z)) + 90;
  const auto* ship = VehicleCraftable::Bring(kind, firstShip, *place, yaw);
  if (!ship) return;
  if (auto* hull = ship->Owner().Get<Health>(); hull && harbour_->hitPoints > 0)
    hull->SetHp(harbour_->hitPoints);
  PlayerItems& bag = PlayerData::get().playerItems;
  if (!bag.GetCraftableCount(firstShip)) bag.AddCraftable(firstShip, 1);
  harbour_->hasShip = true;
  harbour_.Save();
}

/// Who fights once more has the ship again that he had.
void PirateshipManager::StartNight() {
  const int fights = nights();
  const bool again = harbour_->fights == fights;
  const bool hasShip = PlayerData::get().playerItems.GetCraftableCount(firstShip) > 0;
  if (again && harbour_->hitPoints > 0) {
    harbour_->hasShip = false;
  } else if (!again) {
    harbour_->fights = fights;
    harbour_->hitPoints = hasShip ? HitPointsOfShip() : 0;
  }
  harbour_.Save();
  SurvivalManager::StartNight();
}

std::optional<vec3> PirateshipManager::GetSpawnPosition(const engine::Template& /*monster*/) const {
  return SeaChart::Now().Offing(spawnRadiusMin, spawnRadiusMax);
}

}  // namespace Gameplay
