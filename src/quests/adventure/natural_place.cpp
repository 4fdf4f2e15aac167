/*
 * Picks a spot by random sampling. Find throws points into a ring around `from`, drops each
 * candidate onto the ground, rejects it if IsFree fails, and keeps the one with the highest score.
 * The score joins the surroundings, the direction, the distance, the height difference and the
 * view. Inside the search a position is the centre of the cell above the ground, while callers get
 * and pass the ground itself, half a unit lower.
 */
#include "quests/adventure/natural_place.h"

#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Dunmarl::Engine;
using Dunmarl::Standing::Matter;
using engine::vec3;
namespace Standing = Dunmarl::Standing;

namespace {

/// Whether the block at this position is a road, which must stay free for cars.
bool IsRoad(vec3 position) {
  const std::uint16_t block = Engine::PositionToVoxelInfo(position).GetVoxel();
  return block == Engine::usefulIDs.roadBlockID || block == Engine::usefulIDs.roadLineBlockID;
}

/// Whether no block hides a person at `position` from a person at `from`.
bool IsVisible(vec3 position, vec3 from) {
  const vec3 eyes = from + engine::Up * 0.5f, offset = position + engine::Up * 0.5f - eyes;
  const float distance = glm::length(offset);
  return !Engine::VoxelRaycast(eyes, offset / distance, distance, true);
}

}  // namespace

/// `position` is the centre of the cell above the ground, here and in Score.
bool NaturalPlace::IsFree(vec3 position) const {
  constexpr int Height = 3;   // cells that must be free above the ground
  constexpr int Spacing = 2;  // cells to the nearest built block
  for (int x = -room; x <= room; ++x)
    for (int z = -room; z <= room; ++z) {
      // Columns next to the centre must have ground at y -1 and air from 0 to 2. Farther out step
      // is 1: something solid or liquid at y -2 is enough, and air is needed only at 1 and 2,
      // which allows the slope of one cell.
      const int step = std::max(std::abs(x), std::abs(z)) > 1;
      if (Standing::At(position + vec3(x, -1 - step, z)) == Matter::Air) return false;
      if (IsRoad(position + vec3(x, -1, z))) return false;
      for (int y = step; y < Height; ++y)
        if (Standing::At(position + vec3(x, y, z)) != Matter::Air) return false;
    }
  // Looks for built blocks in a wider square than the one tested above. With room 1 it covers x
  // and z from -3 to 3, from the ground layer to y 3.
  for (int x = -room - Spacing; x <= room + Spacing; ++x)
    for (int z = -room - Spacing; z <= room + Spacing; ++z)
      for (int y = -1; y <= Height; ++y)
        if (Standing::At(position + vec3(x, y, z)) == Matter::Built) return false;
  return true;
}

float NaturalPlace::Score(vec3 position, vec3 from) const {
  // The rise itself is the score here. Find takes 0.3 per unit of height difference off again, so
  // a spot 10 units higher gains 10 - 3 = 7.
  if (liking == Liking::Height) return position.y - from.y;
  const int range = room + 2;
  int trunks = 0, water = 0;
  for (int x = -range; x <= range; ++x)
    for (int z = -range; z <= range; ++z) {
      const vec3 there = position + vec3(x, 0, z);
      trunks += Standing::At(there + engine::Up) == Matter::Tree;
      // Water counts at ground level and one cell lower, because a bank is often higher than the
      // water.
      water += Standing::At(there - engine::Up) == Matter::Water ||
               Standing::At(there - 2.0f * engine::Up) == Matter::Water;
    }
  const bool suits = liking == Liking::Tree    ? trunks > 0
                     : liking == Liking::Shore ? water > 0
                                               : trunks + water == 0;
  // Weighed against the direction term in Find, which runs from -12 to 12 for a level unit
  // `forward`. Other things being equal, a suitable spot to the side (14 + 0) beats an unsuitable
  // one ahead (0 + 12), but a suitable one behind (14 - 12) loses to it.
  return suits ? 14 : 0;
}

std::optional<vec3> NaturalPlace::Find(vec3 from, vec3 forward,
                                       const std::vector<vec3>& others) const {
  constexpr int Tries = 600, MaxRise = 16;  // the number of tries; cells above `from`
  constexpr float Spacing = 9;              // units to the nearest of `others`
  std::optional<vec3> best;
  float bestScore = -INFINITY;
  for (int i = 0; i < Tries; ++i) {
    const float yaw = engine::Random::Range(0.0f, 360.0f);
    const float distance = engine::Random::Range(nearest, farthest);
    const vec3 direction = engine::FromEuler({0, yaw, 0}) * engine::Forward;
    // Rounds to whole cells, then looks downwards from 16 units above, so hills up to that height
    // can be found.
    auto position = Standing::GroundBelow(glm::round(from + direction * distance) +
                                          engine::Up * float(MaxRise));
    if (position) position->y += 0.5f;
    auto isNear = [&](vec3 other) { return glm::distance(other, *position) < Spacing; };
    // The test for a missing position must come first, since isNear and IsFree dereference it.
    // IsFree comes last because it visits many cells.
    if (!position || std::ranges::any_of(others, isNear) || !IsFree(*position)) continue;
    float score = Score(*position, from) + 12 * glm::dot(direction, forward) - 0.2f * distance -
                  0.3f * std::abs(position->y - from.y);
    constexpr float VisibleBonus = 6;
    // Skips the raycast when even a visible spot couldn't win: with a best score of 20, a
    // candidate with 13 reaches at most 19.
    if (score + VisibleBonus <= bestScore) continue;
    if (IsVisible(*position, from)) score += VisibleBonus;
    if (score <= bestScore) continue;
    bestScore = score;
    // Takes back the half unit added above, so that the result lies on the ground.
    best = *position - engine::Up * 0.5f;
  }
  return best;
}

bool NaturalPlace::IsSpoilt(vec3 position) const {
  // Goes from the returned ground position back to the centre of the cell above it. Only this
  // cell, the one above and the ground are tested, so later building beside the spot doesn't spoil
  // it.
  const vec3 cell = position + engine::Up * 0.5f;
  const Matter ground = Standing::At(cell - engine::Up);
  return Standing::At(cell) != Matter::NotLoaded &&
         (Standing::At(cell) != Matter::Air || Standing::At(cell + engine::Up) != Matter::Air ||
          ground == Matter::Air || ground == Matter::Water);
}
