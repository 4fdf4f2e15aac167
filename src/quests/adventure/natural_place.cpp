#include "quests/adventure/natural_place.h"

#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Dunmarl::Engine;
using Dunmarl::Standing::Matter;
using engine::vec3;
namespace Standing = Dunmarl::Standing;

namespace {

/// Cars need it.
bool IsRoad(vec3 place) {
  const std::uint16_t block = Engine::PositionToVoxelInfo(place).GetVoxel();
  return block == Engine::usefulIDs.roadBlockID || block == Engine::usefulIDs.roadLineBlockID;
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
      if (Standing::At(place + vec3(x, -1 - step, z)) == Matter::Air) return false;
      if (IsRoad(place + vec3(x, -1, z))) return false;
      for (int y = step; y < Height; ++y)
        if (Standing::At(place + vec3(x, y, z)) != Matter::Air) return false;
    }
  for (int x = -room - Apart; x <= room + Apart; ++x)
    for (int z = -room - Apart; z <= room + Apart; ++z)
      for (int y = -1; y <= Height; ++y)
        if (Standing::At(place + vec3(x, y, z)) == Matter::Built) return false;
  return true;
}

float NaturalPlace::Charm(vec3 place, vec3 from) const {
  if (liking == Liking::Height) return place.y - from.y;
  const int reach = room + 2;
  int trunks = 0, water = 0;
  for (int x = -reach; x <= reach; ++x)
    for (int z = -reach; z <= reach; ++z) {
      const vec3 there = place + vec3(x, 0, z);
      trunks += Standing::At(there + engine::Up) == Matter::Tree;
      water += Standing::At(there - engine::Up) == Matter::Water ||
               Standing::At(there - 2.0f * engine::Up) == Matter::Water;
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
    auto place = Standing::GroundBelow(glm::round(from + way * far) + engine::Up * float(Above));
    if (place) place->y += 0.5f;
    auto isNear = [&](vec3 other) { return glm::distance(other, *place) < Apart; };
    if (!place || std::ranges::any_of(others, isNear) || !IsFree(*place)) continue;
    float beauty = Charm(*place, from) + 12 * glm::dot(way, ahead) - 0.2f * far -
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
  return Standing::At(cell) != Matter::NotLoaded &&
         (Standing::At(cell) != Matter::Air || Standing::At(cell + engine::Up) != Matter::Air ||
          Standing::At(cell - engine::Up) == Matter::Air);
}
