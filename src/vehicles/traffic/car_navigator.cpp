#include "vehicles/traffic/car_navigator.h"

#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

namespace {
constexpr float Lead = 2.6f;        // from the car to the point that it follows
constexpr int Stride = 4;           // cells from one point to the next
constexpr int WidestCrossing = 16;  // cells
constexpr int SideStreet = 10;      // so many cells aside are more than the other half of a street

vec3 OnStreet(Index cell) { return cell.ToVector3() + engine::Up * 0.5f; }
Index CellBelow(vec3 place) { return Index(glm::round(place - engine::Up * 0.5f)); }
Index RightOf(Index way) { return {way.z, 0, -way.x}; }

/// Cells of the street beside one.
struct Across {
  int right = 0, left = 0;
  explicit Across(Index cell, Index way) {
    for (auto [count, side] : {std::pair(&right, RightOf(way)), {&left, RightOf(way) * -1}})
      for (Index at = cell; *count < SideStreet; ++*count) {
        const auto next = CarNavigator::StreetAt(at + side);
        if (!next) break;
        at = *next;
      }
  }
  bool opensRight() const { return right == SideStreet; }
  bool opensLeft() const { return left == SideStreet; }
  bool isStreet() const { return !opensRight() && !opensLeft(); }
};

/// The middle of the right half; of a narrow street, the middle.
Index LaneAt(Index cell, Index way) {
  constexpr int TwoLanes = 5;
  const Across street(cell, way);
  if (!street.isStreet()) return cell;
  const int width = street.right + 1 + street.left;
  const int aside = width < TwoLanes ? (street.right - street.left) / 2 : street.right - width / 4;
  return CarNavigator::StreetAt(cell + RightOf(way) * aside).value_or(cell);
}
}  // namespace

std::optional<Index> CarNavigator::StreetAt(Index cell) {
  using Dunmarl::Standing::At, Dunmarl::Standing::Matter;
  constexpr int Room = 2;
  for (int step : {0, 1, -1}) {
    const Index street = cell + Index(0, step, 0);
    const std::uint16_t block = Engine::PositionToVoxelInfo(street.ToVector3()).GetVoxel();
    if (block != Engine::usefulIDs.roadBlockID && block != Engine::usefulIDs.roadLineBlockID)
      continue;
    bool isFree = true;
    for (int y = 1; y <= Room; ++y)
      isFree = isFree && At((street + Index(0, y, 0)).ToVector3()) == Matter::Air;
    if (isFree) return street;
  }
  return std::nullopt;
}

bool CarNavigator::Enter(Index street) {
  constexpr int Shortest = 14;  // cells
  const auto begin = StreetAt(street);
  if (!begin) return false;
  Index way{0, 0, 1};
  for (int turns = engine::Random::Range(0, 4); turns > 0; --turns) way = RightOf(way);
  for (int tries = 0; tries < 4; ++tries, way = RightOf(way)) {
    if (!Across(*begin, way).isStreet()) continue;
    const Index lane = LaneAt(*begin, way);
    std::optional<Index> at = lane;
    for (int i = 0; at && i < Shortest; ++i) at = StreetAt(*at + way);
    if (!at) continue;
    last_ = lane, way_ = way;
    place_ = target_ = OnStreet(lane);
    ahead_ = way.ToVector3();
    points_.clear();
    crossing_.reset();
    Drive(0, 0);
    return true;
  }
  return false;
}

void CarNavigator::Drive(float distance, float seconds) {
  MoveTarget();
  const vec3 way = target_ - place_;
  if (glm::length(way) < 0.1f) return;
  constexpr float TurnsBy = 150;  // degrees a second
  constexpr float Waits = 1.5f;   // before a crossing
  const vec3 wanted = engine::Normalized(way);
  ahead_ = engine::RotateTowards(engine::LookRotation(ahead_), engine::LookRotation(wanted),
                                 TurnsBy * seconds) *
           engine::Forward;
  const float part = std::max(glm::dot(ahead_, wanted), 0.0f);
  place_ += ahead_ * std::clamp(glm::length(way) - Waits, 0.0f, distance * part * part);
}

void CarNavigator::MoveTarget() {
  constexpr int MostPoints = 8;  // a street may have vanished
  float left = Lead - glm::distance(place_, target_);
  for (int i = 0; left > 0 && i < MostPoints; ++i) {
    if (points_.empty()) Plan();
    const Point next = points_.front();
    if (next.crossing && next.crossing != crossing_) {
      crossing_ = next.crossing;
      isLetIn = false;
    }
    if (next.crossing && !isLetIn) return;
    const vec3 way = next.place - target_;
    const float length = glm::length(way);
    target_ += engine::Normalized(way) * std::min(left, length);
    if (left < length) return;
    left -= length;
    points_.pop_front();
    if (!next.crossing) crossing_.reset();
  }
}

bool CarNavigator::IsOpen() const { return StreetAt(CellBelow(target_)).has_value(); }

void CarNavigator::TurnRound() {
  const Index here = StreetAt(CellBelow(place_)).value_or(last_);
  const bool alongX = std::abs(ahead_.x) > std::abs(ahead_.z);
  way_ = alongX ? Index(ahead_.x > 0 ? -1 : 1, 0, 0) : Index(0, 0, ahead_.z > 0 ? -1 : 1);
  points_.clear();
  crossing_.reset();
  Add(LaneAt(here, way_));
  target_ = points_.front().place;
}

// The points ahead

void CarNavigator::Add(Index cell, std::optional<vec3> crossing) {
  points_.push_back({OnStreet(cell), crossing});
  last_ = cell;
}

void CarNavigator::Plan() {
  Index at = last_;
  for (int row = 0; row < Stride; ++row) {
    const auto next = StreetAt(at + way_);
    const bool goesOn = next && Across(*next, way_).isStreet();
    if (!goesOn && row > 0) break;  // up to there first
    if (!next) {
      way_ = way_ * -1;
      return Add(LaneAt(at, way_));
    }
    if (!goesOn) return PlanCrossing(*next);
    at = *next;
  }
  Add(LaneAt(at, way_));
}

void CarNavigator::PlanCrossing(Index mouth) {
  const Across street(last_, way_);
  std::vector<Index> rows;
  bool opensRight = false, opensLeft = false;
  std::optional<Index> onward = mouth;
  while (onward && std::ssize(rows) < WidestCrossing) {
    const Across across(*onward, way_);
    if (across.isStreet()) break;
    opensRight |= across.opensRight();
    opensLeft |= across.opensLeft();
    rows.push_back(*onward);
    onward = StreetAt(*onward + way_);
  }
  const int wide = int(rows.size());
  if (wide == WidestCrossing) return Add(rows[Stride]);  // a whole place: straight over it

  const vec3 middle = OnStreet(rows[wide / 2] + RightOf(way_) * ((street.right - street.left) / 2));
  struct Choice {
    Index way, corner;
  };
  std::vector<Choice> choices;
  if (onward) choices.push_back({way_, *onward});
  if (opensRight) choices.push_back({RightOf(way_), rows[wide / 4]});
  if (opensLeft) choices.push_back({RightOf(way_) * -1, rows[wide - 1 - wide / 4]});
  if (choices.empty()) {
    way_ = way_ * -1;
    return Add(LaneAt(last_, way_));
  }
  const Choice choice = choices[engine::Random::Range(0, int(choices.size()))];
  if (choice.way == way_) return Add(LaneAt(*onward, way_), middle);
  way_ = choice.way;
  Add(choice.corner, middle);
  Index out = choice.corner;
  for (int i = 0; i < WidestCrossing && !Across(out, way_).isStreet(); ++i) {
    const auto next = StreetAt(out + way_);
    if (!next) break;
    out = *next;
  }
  Add(LaneAt(out, way_), middle);
}
