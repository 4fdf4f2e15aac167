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
  // The player stands on a boat if a ray of this length, in units, meets its deck below his feet.
  constexpr float Reach = 0.6f;
  const auto deck = Physics::Ray(player->Feet() + Up * 0.2f, -Up, Reach,
                                 {Layer::Everything, Triggers::Ignored, &player->Owner()});
  return deck ? deck->object->GetInParents<Boat>() : nullptr;
}

std::optional<vec3> FishingWater::Ahead(vec3 body, vec3 forward) {
  // Water is searched around a point that is this many units in front of the player.
  constexpr float Ahead = 3;
  int radius = 2, depth = 5;  // the size of the searched area, in cells
  if (const Boat* boat = PlayersBoat()) {
    radius += boat->boatData.increaseFishingRangeValue;
    depth += boat->boatData.increaseFishingDeepValue;
  }
  const vec3 probe = glm::round(body + engine::Normalized(forward * vec3(1, 0, 1)) * Ahead);
  for (int below = 1; below < depth; ++below)
    for (int z = -radius; z <= radius; ++z)
      for (int x = -radius; x <= radius; ++x) {
        const vec3 cell = probe + vec3(x, -below, z);
        if (x * x + z * z <= radius * radius && IsOpenWater(cell)) return cell;
      }
  return std::nullopt;
}

vec3 FishingWater::PlaceForFloat(vec3 cell, vec3 forward) {
  // Open water is counted up to this many cells to each side.
  constexpr int MaxCells = 9;
  // The float is moved out over open water in steps of `Step` units, for at least `MinDistance`
  // units if the water reaches that far.
  constexpr float MinDistance = 2, Step = 0.5f;
  const Boat* boat = PlayersBoat();
  if (boat && boat->boatData.rotateWhenFishing) {
    // From such a boat, the float is cast to one side, this many units from the boat's middle.
    constexpr float SideOffset = 3;
    for (const float side : {-1.0f, 1.0f})
      if (const vec3 beside = boat->Owner().ToWorld({side * SideOffset, -0.5f, 0});
          IsOpenWater(beside))
        cell = beside, forward = boat->Owner().Right() * side;
  }
  auto countOpenCells = [&](vec3 direction) {
    int cells = 0;
    while (cells < MaxCells && IsOpenWater(cell + direction * float(cells + 1))) ++cells;
    return float(cells);
  };
  const vec3 x{1, 0, 0}, z{0, 0, 1};
  vec3 open =
      x * (countOpenCells(x) - countOpenCells(-x)) + z * (countOpenCells(z) - countOpenCells(-z));
  // The float never lands behind the player, and from a boat it is cast straight ahead.
  const vec3 front = engine::Normalized(forward * vec3(1, 0, 1));
  if (boat || glm::dot(open, front) <= 0) open = front * float(MaxCells);
  const float distance = std::max(glm::length(open) / 2, MinDistance);
  vec3 position = cell;
  const vec3 step = engine::Normalized(open) * Step;
  // The float keeps a distance of one step from the shore or the edge of a hole in the ice.
  for (float cast = Step; cast <= distance && IsOpenWater(position + 2.0f * step); cast += Step)
    position += step;
  const vec3 above = position + engine::Up;
  if (const auto surface = WaterBelow(above, 2)) return above - engine::Up * *surface;
  return position;
}
