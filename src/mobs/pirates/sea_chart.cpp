#include "mobs/pirates/sea_chart.h"

#include <queue>

#include "combat/strike.h"
#include "common/scene/timed.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "mobs/horizontal.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using engine::vec3;
namespace Standing = Dunmarl::Standing;

namespace {
SeaChart chart;
double nextUpdate = 0;  // the game time at which the chart is out of date
const engine::LoopStep reset(engine::Phase::Reset, [] { nextUpdate = 0; });
}  // namespace

const SeaChart& SeaChart::Current() {
  constexpr double MaxAge = 1.5;   // seconds after which the chart is computed again
  constexpr float MaxOffset = 12;  // units between the player and the middle of the chart
  const Player* player = Player::get();
  if (const double now = engine::Clock::Time();
      player &&
      (now >= nextUpdate || glm::length(Horizontal(player->Feet() - chart.middle_)) > MaxOffset)) {
    nextUpdate = now + MaxAge;
    chart.Draw(player->Feet());
  }
  return chart;
}

void SeaChart::Draw(vec3 around) {
  const auto* land = Dunmarl::Engine::TerrainGenerator.Get();
  // The height of the topmost layer of water cells
  const float top = float(land ? land->waterHeight : 0) - 1;
  surface_ = top + 0.5f;
  middle_ = glm::round(around / float(Cell)) * float(Cell);
  open_.assign(Side * Side, false);
  for (int cell = 0; cell < Side * Side; ++cell) {
    const vec3 corner = PositionOf(cell);
    auto isDeep = [&](vec3 offset) {
      const vec3 at = vec3(corner.x, top, corner.z) + offset;
      using enum Standing::Matter;
      return Standing::At(at) == Water && Standing::At(at - engine::Up) == Water &&
             Standing::At(at + engine::Up) == Air;
    };
    open_[cell] = isDeep({0, 0, 0}) && isDeep({1, 0, 1}) && isDeep({0, 0, 1}) && isDeep({1, 0, 0});
  }
  KeepOffShores();
  FindPaths();
}

template <class Visit>
void SeaChart::Around(int cell, const Visit& visit) {
  const int x = cell % Side, z = cell / Side;
  for (int dx = -1; dx <= 1; ++dx)
    for (int dz = -1; dz <= 1; ++dz)
      if ((dx || dz) && x + dx >= 0 && x + dx < Side && z + dz >= 0 && z + dz < Side)
        visit(cell + dx + dz * Side, dx && dz ? 1.4142f * Cell : float(Cell));
}

/// Marks the cells near a shore as closed to ships, so that no ship runs onto a beach.
void SeaChart::KeepOffShores() {
  constexpr int ShoreDistance = 2;  // cells beside the shore that are closed to ships
  for (int i = 0; i < ShoreDistance; ++i) {
    const std::vector<char> before = open_;
    for (int cell = 0; cell < Side * Side; ++cell)
      Around(cell, [&](int next, float) { open_[cell] = open_[cell] && before[next]; });
  }
}

/// Computes the paths over the sea, which is the largest connected water around. Ponds are ignored.
void SeaChart::FindPaths() {
  std::vector<int> sea;
  std::vector<char> visited(open_.size(), false);
  for (int first = 0; first < Side * Side; ++first) {
    if (!open_[first] || visited[first]) continue;
    std::vector<int> water{first};
    visited[first] = true;
    for (std::size_t i = 0; i < water.size(); ++i)
      Around(water[i], [&](int next, float) {
        if (open_[next] && !std::exchange(visited[next], true)) water.push_back(next);
      });
    if (water.size() > sea.size()) sea = std::move(water);
  }
  auto distance = [&](int cell) {
    return glm::distance(PositionOf(cell), PositionOf(Side * Side / 2));
  };
  // Ships sail to the sea cell nearest to the middle of the chart, or to one that is at most this
  // many units farther from it. Such a cell's path begins with those units, so that a ship which
  // sails away finds its way out from there, too.
  constexpr float Tolerance = 6;
  float nearest = INFINITY;
  for (int cell : sea) nearest = std::min(nearest, distance(cell));

  pathLengths_.assign(open_.size(), -1);
  using Reached = std::pair<float, int>;
  std::priority_queue<Reached, std::vector<Reached>, std::greater<>> next;
  for (int cell : sea)
    if (const float more = distance(cell) - nearest; more <= Tolerance) next.emplace(more, cell);
  while (!next.empty()) {
    const auto [length, cell] = next.top();
    next.pop();
    if (pathLengths_[cell] >= 0) continue;
    pathLengths_[cell] = length;
    Around(cell, [&](int neighbour, float step) {
      if (open_[neighbour] && pathLengths_[neighbour] < 0) next.emplace(length + step, neighbour);
    });
  }
}

std::optional<int> SeaChart::At(vec3 position) const {
  const int x = int(std::floor((position.x - middle_.x + 0.5f) / Cell)) + Half,
            z = int(std::floor((position.z - middle_.z + 0.5f) / Cell)) + Half;
  const bool isInside = x >= 0 && x < Side && z >= 0 && z < Side && !open_.empty();
  return isInside ? std::optional(z * Side + x) : std::nullopt;
}

vec3 SeaChart::PositionOf(int cell) const {
  const vec3 offset(cell % Side - Half, 0, cell / Side - Half);
  return vec3(middle_.x, surface_, middle_.z) + offset * float(Cell);
}

bool SeaChart::IsNavigable(vec3 position) const {
  const auto cell = At(position);
  return cell && open_[*cell];
}

std::optional<float> SeaChart::PathLengthFrom(vec3 position) const {
  const auto cell = At(position);
  return cell && pathLengths_[*cell] >= 0 ? std::optional(pathLengths_[*cell]) : std::nullopt;
}

std::optional<vec3> SeaChart::PositionNearPlayer() const {
  std::optional<vec3> nearest;
  for (int cell = 0; cell < int(pathLengths_.size()); ++cell)
    if (const vec3 position = PositionOf(cell);
        pathLengths_[cell] == 0 &&
        (!nearest || glm::distance(position, middle_) < glm::distance(*nearest, middle_)))
      nearest = position;
  return nearest;
}

std::optional<vec3> SeaChart::SpawnPosition(float nearest, float farthest) const {
  constexpr int Tries = 40;
  const Player* player = Player::get();
  std::optional<vec3> visible;  // the last position found that the player can see
  for (int i = 0; player && i < Tries; ++i) {
    const vec3 direction =
        engine::FromEuler({0, engine::Random::Range(0.0f, 360.0f), 0}) * engine::Forward;
    vec3 position = player->Feet() + engine::Random::Range(nearest, farthest) * direction;
    position.y = surface_;
    if (!PathLengthFrom(position)) continue;
    if (!Combat::IsSeen(position)) return position;
    visible = position;
  }
  if (visible) HideInFog(*visible);
  return visible;
}

void SeaChart::HideInFog(vec3 position) {
  if (const auto fog = engine::Load<engine::Template>("effects/fog-bank"))
    Combat::Spawn(*fog, position).Add<Common::Behaviours::DestroyAfter>().delay = 7;
}

std::optional<vec3> SeaChart::Next(vec3 position, Course course) const {
  // The returned position is Step cells farther along the path. If there is no path from
  // `position`, it is the nearest cell with a path, at most SearchRadius cells away.
  constexpr int Step = 5, SearchRadius = 6;
  auto cell = At(position);
  if (!cell) return std::nullopt;
  if (pathLengths_[*cell] < 0) {
    std::optional<int> nearest;
    const int x = *cell % Side, z = *cell / Side;
    for (int other = 0; other < Side * Side; ++other)
      if (pathLengths_[other] >= 0 && std::abs(other % Side - x) <= SearchRadius &&
          std::abs(other / Side - z) <= SearchRadius &&
          (!nearest || glm::distance(PositionOf(other), position) <
                           glm::distance(PositionOf(*nearest), position)))
        nearest = other;
    return nearest ? std::optional(PositionOf(*nearest)) : std::nullopt;
  }
  const float sign = course == Course::ToPlayer ? 1.0f : -1.0f;
  for (int i = 0; i < Step; ++i) {
    int best = *cell;
    Around(*cell, [&](int next, float) {
      if (pathLengths_[next] >= 0 && sign * pathLengths_[next] < sign * pathLengths_[best])
        best = next;
    });
    cell = best;
  }
  return PositionOf(*cell);
}
