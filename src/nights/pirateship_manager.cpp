#include "nights/pirateship_manager.h"

#include "mobs/pirates/sea_chart.h"
#include "player/player.h"

namespace Gameplay {

using engine::vec3;

REGISTER_COMPONENT(PirateshipManager)

std::optional<vec3> PirateshipManager::GetSpawnPosition(const engine::Template& /*monster*/) const {
  constexpr int Tries = 40;
  const Player* player = Player::get();
  const SeaChart& sea = SeaChart::Now();
  for (int i = 0; player && i < Tries; ++i) {
    const float far = engine::Random::Range(spawnRadiusMin, spawnRadiusMax);
    const vec3 way =
        engine::FromEuler({0, engine::Random::Range(0.0f, 360.0f), 0}) * engine::Forward;
    vec3 place = player->Feet() + far * way;
    place.y = sea.surface();
    if (sea.WayFrom(place) && !IsSeen(place)) return place;
  }
  return std::nullopt;
}

}  // namespace Gameplay
