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
double drawAgain = 0;
const engine::LoopStep reset(engine::Phase::Reset, [] { drawAgain = 0; });
}  // namespace

const SeaChart& SeaChart::Now() {
  constexpr double Holds = 1.5;  // seconds
  constexpr float Near = 12;
  const Player* player = Player::get();
  if (const double now = engine::Clock::Time();
      player &&
      (now >= drawAgain || glm::length(Horizontal(player->Feet() - chart.middle_)) > Near)) {
    drawAgain = now + Holds;
    chart.Draw(player->Feet());
  }
  return chart;
}

void SeaChart::Draw(vec3 around) {
  const auto* land = Dunmarl::Engine::TerrainGenerator.Get();
  const float top = float(land ? land->waterHeight : 0) - 1;  // the upmost cells of the sea
  surface_ = top + 0.5f;
  middle_ = glm::round(around / float(Cell)) * float(Cell);
  open_.assign(Side * Side, false);
  for (int cell = 0; cell < Side * Side; ++cell) {
    const vec3 corner = PlaceOf(cell);
    auto isDeep = [&](vec3 aside) {
      const vec3 at = vec3(corner.x, top, corner.z) + aside;
      using enum Standing::Matter;
      return Standing::At(at) == Water && Standing::At(at - engine::Up) == Water &&
             Standing::At(at + engine::Up) == Air;
    };
    open_[cell] = isDeep({0, 0, 0}) && isDeep({1, 0, 1}) && isDeep({0, 0, 1}) && isDeep({1, 0, 0});
  }
  FindFairway();
  FindWays();
}

template <class Visit>
void SeaChart::Around(int cell, const Visit& visit) {
  const int x = cell % Side, z = cell / Side;
  for (int aside = -1; aside <= 1; ++aside)
    for (int ahead = -1; ahead <= 1; ++ahead)
      if ((aside || ahead) && x + aside >= 0 && x + aside < Side && z + ahead >= 0 &&
          z + ahead < Side)
        visit(cell + aside + ahead * Side, aside && ahead ? 1.4142f * Cell : float(Cell));
}

/// Two cells from every shore, so that no ship turns its bow onto a beach.
void SeaChart::FindFairway() {
  constexpr int FromShore = 2;
  for (int i = 0; i < FromShore; ++i) {
    const std::vector<char> before = open_;
    for (int cell = 0; cell < Side * Side; ++cell)
      Around(cell, [&](int next, float) { open_[cell] = open_[cell] && before[next]; });
  }
}

/// The sea is the largest water around: a pond beside the player isn't on the way to him.
void SeaChart::FindWays() {
  std::vector<int> sea;
  std::vector<char> seen(open_.size(), false);
  for (int first = 0; first < Side * Side; ++first) {
    if (!open_[first] || seen[first]) continue;
    std::vector<int> water{first};
    seen[first] = true;
    for (std::size_t i = 0; i < water.size(); ++i)
      Around(water[i], [&](int next, float) {
        if (open_[next] && !std::exchange(seen[next], true)) water.push_back(next);
      });
    if (water.size() > sea.size()) sea = std::move(water);
  }
  auto away = [&](int cell) { return glm::distance(PlaceOf(cell), PlaceOf(Side * Side / 2)); };
  constexpr float Beside = 6;  // units that are as good as the nearest place
  float nearest = INFINITY;
  for (int cell : sea) nearest = std::min(nearest, away(cell));

  ways_.assign(open_.size(), -1);
  using Reached = std::pair<float, int>;
  std::priority_queue<Reached, std::vector<Reached>, std::greater<>> next;
  for (int cell : sea)
    if (away(cell) <= nearest + Beside) next.emplace(0.0f, cell);
  while (!next.empty()) {
    const auto [way, cell] = next.top();
    next.pop();
    if (ways_[cell] >= 0) continue;
    ways_[cell] = way;
    Around(cell, [&](int beside, float far) {
      if (open_[beside] && ways_[beside] < 0) next.emplace(way + far, beside);
    });
  }
}

std::optional<int> SeaChart::At(vec3 place) const {
  const int x = int(std::floor((place.x - middle_.x + 0.5f) / Cell)) + Half,
            z = int(std::floor((place.z - middle_.z + 0.5f) / Cell)) + Half;
  const bool isOn = x >= 0 && x < Side && z >= 0 && z < Side && !open_.empty();
  return isOn ? std::optional(z * Side + x) : std::nullopt;
}

vec3 SeaChart::PlaceOf(int cell) const {
  const vec3 aside(cell % Side - Half, 0, cell / Side - Half);
  return vec3(middle_.x, surface_, middle_.z) + aside * float(Cell);
}

bool SeaChart::HasRoom(vec3 place) const {
  const auto cell = At(place);
  return cell && open_[*cell];
}

std::optional<float> SeaChart::WayFrom(vec3 place) const {
  const auto cell = At(place);
  return cell && ways_[*cell] >= 0 ? std::optional(ways_[*cell]) : std::nullopt;
}

std::optional<vec3> SeaChart::Mooring() const {
  std::optional<vec3> nearest;
  for (int cell = 0; cell < int(ways_.size()); ++cell)
    if (const vec3 place = PlaceOf(cell);
        ways_[cell] == 0 &&
        (!nearest || glm::distance(place, middle_) < glm::distance(*nearest, middle_)))
      nearest = place;
  return nearest;
}

std::optional<vec3> SeaChart::Offing(float nearest, float farthest) const {
  constexpr int Tries = 40;
  const Player* player = Player::get();
  std::optional<vec3> seen;
  for (int i = 0; player && i < Tries; ++i) {
    const vec3 way =
        engine::FromEuler({0, engine::Random::Range(0.0f, 360.0f), 0}) * engine::Forward;
    vec3 place = player->Feet() + engine::Random::Range(nearest, farthest) * way;
    place.y = surface_;
    if (!WayFrom(place)) continue;
    if (!Combat::IsSeen(place)) return place;
    seen = place;
  }
  if (seen)
    if (const auto fog = engine::Load<engine::Template>("effects/fog-bank"))
      Combat::Appear(*fog, *seen).Add<Common::Behaviours::DestroyAfter>().delay = 7;
  return seen;
}

std::optional<vec3> SeaChart::Next(vec3 place) const {
  constexpr int Ahead = 5, Lost = 6;  // cells
  auto cell = At(place);
  if (!cell) return std::nullopt;
  if (ways_[*cell] < 0) {
    std::optional<int> nearest;
    const int x = *cell % Side, z = *cell / Side;
    for (int other = 0; other < Side * Side; ++other)
      if (ways_[other] >= 0 && std::abs(other % Side - x) <= Lost &&
          std::abs(other / Side - z) <= Lost &&
          (!nearest ||
           glm::distance(PlaceOf(other), place) < glm::distance(PlaceOf(*nearest), place)))
        nearest = other;
    return nearest ? std::optional(PlaceOf(*nearest)) : std::nullopt;
  }
  for (int i = 0; i < Ahead; ++i) {
    int best = *cell;
    Around(*cell, [&](int next, float) {
      if (ways_[next] >= 0 && ways_[next] < ways_[best]) best = next;
    });
    cell = best;
  }
  return PlaceOf(*cell);
}
