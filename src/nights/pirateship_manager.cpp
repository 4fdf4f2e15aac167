#include "nights/pirateship_manager.h"

#include "common/scene/timed.h"
#include "engine/core/clock.h"
#include "mobs/pirates/sea_chart.h"
#include "nights/survival_gameplay_state.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "vehicles/vehicle_craftable.h"
#include "voxel/core/engine.h"

namespace Gameplay {

using engine::vec3;

REGISTER_COMPONENT(PirateshipManager)

void PirateshipManager::OnFrame() {
  SurvivalManager::OnFrame();
  if (States::SurvivalGameplayState::IsSeen()) MoorShip();
}

/// As soon as there is sea around him.
void PirateshipManager::MoorShip() {
  constexpr double Interval = 0.5;
  const double now = engine::Clock::Time();
  const auto* chunks = Dunmarl::Engine::ChunkManagerInstance.Get();
  if (now < looksAgain_ || harbour_->hasShip || !chunks || chunks->SpawningChunks()) return;
  looksAgain_ = now + Interval;
  const Player* player = Player::get();
  const Craftable* recipe = CraftingCatalogue::get().GetCraftable(firstShip);
  const auto* kind = recipe && recipe->customCraftableObject
                         ? recipe->customCraftableObject->Get<STController>()
                         : nullptr;
  const auto place = SeaChart::Now().Mooring();
  if (!player || !kind || !place) return;
  const vec3 way = *place - player->Feet();  // he sees its side
  const float yaw = glm::degrees(std::atan2(way.x, way.z)) + 90;
  if (!VehicleCraftable::Bring(kind->PrefabName(), firstShip, *place, yaw)) return;
  PlayerData::get().playerItems.AddCraftable(firstShip, 1);
  harbour_.Save({.hasShip = true});
}

std::optional<vec3> PirateshipManager::GetSpawnPosition(const engine::Template& /*monster*/) const {
  constexpr int Tries = 40;
  const Player* player = Player::get();
  const SeaChart& sea = SeaChart::Now();
  std::optional<vec3> seen;
  for (int i = 0; player && i < Tries; ++i) {
    const float far = engine::Random::Range(spawnRadiusMin, spawnRadiusMax);
    const vec3 way =
        engine::FromEuler({0, engine::Random::Range(0.0f, 360.0f), 0}) * engine::Forward;
    vec3 place = player->Feet() + far * way;
    place.y = sea.surface();
    if (!sea.WayFrom(place)) continue;
    if (!IsSeen(place)) return place;
    seen = place;
  }
  if (seen)
    if (const auto fog = engine::Load<engine::Template>("effects/fog-bank"))
      Combat::Appear(*fog, *seen).Add<Common::Behaviours::DestroyAfter>().delay = 7;
  return seen;
}

}  // namespace Gameplay
