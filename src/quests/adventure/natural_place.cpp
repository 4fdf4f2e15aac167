#include "quests/adventure/natural_place.h"

#include "voxel/core/engine.h"

using Dunmarl::Engine, Dunmarl::Voxel;
using engine::vec3;

namespace {

enum class Kind { Nothing, Air, Water, Plant, Ground, Built };

Kind At(vec3 place) {
  const auto cell = Engine::PositionToVoxelInfo(place);
  if (!cell) return Kind::Nothing;
  const std::uint16_t id = cell.GetVoxel();
  const auto& known = Engine::usefulIDs;
  const Voxel& type = Engine::GetVoxelType(id);
  if (id == 0) return Kind::Air;
  if (id == known.waterBlockID) return Kind::Water;
  if (type.blockCategory == Voxel::Category::organic) return Kind::Plant;
  const bool grew = type.isItSomeKindOfGrass || id == known.grassBlockID ||
                    id == known.dirtBlockID || id == known.beachBlockID ||
                    id == known.snowBlockID || id == known.stoneBlockID;
  return grew ? Kind::Ground : Kind::Built;
}

bool GivesWay(vec3 place) {
  const auto cell = Engine::PositionToVoxelInfo(place);
  return cell && cell.GetVoxelType().GivesWay();
}

/// The lowest cell above the ground in that column, through the crowns of trees.
std::optional<vec3> GroundBelow(vec3 place) {
  constexpr int Deepest = 40;
  for (int i = 0; i < Deepest; ++i, --place.y) {
    const Kind kind = At(place);
    if (kind == Kind::Ground && i > 0) return place + engine::Up;
    if (kind != Kind::Air && kind != Kind::Plant) return std::nullopt;
  }
  return std::nullopt;
}

/// No block hides who stands there.
bool IsSeen(vec3 place, vec3 from) {
  const vec3 eyes = from + engine::Up * 0.5f, way = place + engine::Up * 0.5f - eyes;
  const float far = glm::length(way);
  return !Engine::VoxelRaycast(eyes, way / far, far, true);
}

}  // namespace

/// `place` is the middle of a cell from here on.
bool NaturalPlace::IsFree(vec3 place) const {
  constexpr int Height = 3, Apart = 2;  // from what was built
  for (int x = -room; x <= room; ++x)
    for (int z = -room; z <= room; ++z) {
      const int step = std::max(std::abs(x), std::abs(z)) > 1;
      if (GivesWay(place + vec3(x, -1 - step, z))) return false;
      for (int y = step; y < Height; ++y)
        if (!GivesWay(place + vec3(x, y, z))) return false;
    }
  for (int x = -room - Apart; x <= room + Apart; ++x)
    for (int z = -room - Apart; z <= room + Apart; ++z)
      for (int y = -1; y <= Height; ++y)
        if (At(place + vec3(x, y, z)) == Kind::Built) return false;
  return true;
}

float NaturalPlace::Charm(vec3 place, vec3 from) const {
  if (liking == Liking::Height) return place.y - from.y;
  const int reach = room + 2;
  int trunks = 0, water = 0;
  for (int x = -reach; x <= reach; ++x)
    for (int z = -reach; z <= reach; ++z) {
      const vec3 there = place + vec3(x, 0, z);
      trunks += At(there + engine::Up) == Kind::Plant && !GivesWay(there + engine::Up);
      water +=
          At(there - engine::Up) == Kind::Water || At(there - 2.0f * engine::Up) == Kind::Water;
    }
  const bool suits = liking == Liking::Tree    ? trunks > 0
                     : liking == Liking::Shore ? water > 0
                                               : trunks + water == 0;
  return suits ? 14 : 0;
}

std::optional<vec3> NaturalPlace::Find(vec3 from, vec3 ahead,
                                       const std::vector<vec3>& others) const {
  constexpr int Tries = 600, Above = 16;
  constexpr float Apart = 9;
  std::optional<vec3> best;
  float most = -INFINITY;
  for (int i = 0; i < Tries; ++i) {
    const float yaw = engine::Random::Range(0.0f, 360.0f);
    const float far = engine::Random::Range(nearest, farthest);
    const vec3 way = engine::FromEuler({0, yaw, 0}) * engine::Forward;
    const auto place = GroundBelow(glm::round(from + way * far) + engine::Up * float(Above));
    auto isNear = [&](vec3 other) { return glm::distance(other, *place) < Apart; };
    if (!place || std::ranges::any_of(others, isNear) || !IsFree(*place)) continue;
    float beauty = Charm(*place, from) + 4 * glm::dot(way, ahead) - 0.2f * far -
                   0.3f * std::abs(place->y - from.y);
    constexpr float Visible = 6;
    if (beauty + Visible <= most) continue;
    if (IsSeen(*place, from)) beauty += Visible;
    if (beauty <= most) continue;
    most = beauty;
    best = *place - engine::Up * 0.5f;
  }
  return best;
}

bool NaturalPlace::IsSpoilt(vec3 place) const {
  const vec3 cell = place + engine::Up * 0.5f;
  return At(cell) != Kind::Nothing &&
         (!GivesWay(cell) || !GivesWay(cell + engine::Up) || GivesWay(cell - engine::Up));
}
