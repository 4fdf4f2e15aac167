#include "minigames/fishing/fishing_water.h"

#include "engine/bodies/physics.h"
#include "player/player.h"
#include "vehicles/hover_force.h"
#include "vehicles/water/boat.h"
#include "voxel/core/standing.h"

using Dunmarl::Standing::At, Dunmarl::Standing::Matter;
using engine::vec3;

namespace {
bool IsWater(vec3 cell) { return At(cell) == Matter::Water; }
bool IsOpenWater(vec3 cell) { return IsWater(cell) && At(cell + engine::Up) == Matter::Air; }
}  // namespace

Boat* FishingWater::PlayersBoat() {
  using namespace engine;
  const Player* player = Player::get();
  if (!player) return nullptr;
  if (const Object* carrier = player->Carrier()) return carrier->GetInParents<Boat>();
  constexpr float Reach = 0.6f;
  const auto deck = Physics::Ray(player->Feet() + Up * 0.2f, -Up, Reach,
                                 {Layer::Everything, Triggers::Ignored, &player->Owner()});
  return deck ? deck->object->GetInParents<Boat>() : nullptr;
}

std::optional<vec3> FishingWater::Ahead(vec3 body, vec3 forward) {
  constexpr float Way = 3;
  int radius = 2, depth = 5;
  if (const Boat* boat = PlayersBoat()) {
    radius += boat->boatData.increaseFishingRangeValue;
    depth += boat->boatData.increaseFishingDeepValue;
  }
  const vec3 probe = glm::round(body + engine::Normalized(forward * vec3(1, 0, 1)) * Way);
  for (int below = 1; below < depth; ++below)
    for (int z = -radius; z <= radius; ++z)
      for (int x = -radius; x <= radius; ++x) {
        const vec3 cell = probe + vec3(x, -below, z);
        if (x * x + z * z <= radius * radius && IsOpenWater(cell)) return cell;
      }
  return std::nullopt;
}

vec3 FishingWater::PlaceForFloat(vec3 cell, vec3 forward) {
  constexpr int Farthest = 9;
  constexpr float Nearest = 2, Step = 0.5f;
  const Boat* boat = PlayersBoat();
  if (boat && boat->boatData.rotateWhenFishing) {
    constexpr float Abeam = 3;
    for (const float side : {-1.0f, 1.0f})
      if (const vec3 beside = boat->Owner().ToWorld({side * Abeam, -0.5f, 0}); IsOpenWater(beside))
        cell = beside, forward = boat->Owner().Right() * side;
  }
  auto free = [&](vec3 way) {
    int cells = 0;
    while (cells < Farthest && IsOpenWater(cell + way * float(cells + 1))) ++cells;
    return float(cells);
  };
  const vec3 x{1, 0, 0}, z{0, 0, 1};
  vec3 open = x * (free(x) - free(-x)) + z * (free(z) - free(-z));
  // Across the water, not along his own shore and not behind him.
  const vec3 ahead = engine::Normalized(forward * vec3(1, 0, 1));
  if (boat || glm::dot(open, ahead) <= 0) open = ahead * float(Farthest);
  const float wish = std::max(glm::length(open) / 2, Nearest);
  vec3 place = cell;
  const vec3 step = engine::Normalized(open) * Step;
  // The float keeps one step from the shore, or from the edge of a hole in the ice.
  for (float way = Step; way <= wish && IsOpenWater(place + 2.0f * step); way += Step)
    place += step;
  const vec3 above = place + engine::Up;
  if (const auto surface = WaterBelow(above, 2)) return above - engine::Up * *surface;
  return place;
}
