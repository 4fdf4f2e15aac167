/*
 * Steers a car over road blocks by reading the cells around it as it goes. Drive first has
 * MoveTarget push a target point along a queue of waypoints, then turns and moves the car after
 * it. When the queue runs dry, Plan extends it from the last waypoint's cell and direction, and
 * hands over to PlanCrossing where the road opens to a side. Enter must succeed before the car is
 * driven, and the caller has to set isLetIn before the target may go on into a crossing.
 */
#include "vehicles/traffic/car_navigator.h"

#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

namespace {
constexpr float TargetDistance = 2.6f;  // units from the car to the point that it drives towards
constexpr int WaypointSpacing = 4;      // cells
constexpr int MaxCrossingWidth = 16;    // cells
constexpr int SideStreetWidth = 10;     // cells to one side; more than the width of a street

vec3 OnStreet(Index cell) { return cell.ToVector3() + engine::Up * 0.5f; }
Index CellBelow(vec3 position) { return Index(glm::round(position - engine::Up * 0.5f)); }
Index RightOf(Index direction) { return {direction.z, 0, -direction.x}; }

/// Counts the road cells to the right and left of a cell, across the direction of travel.
struct Across {
  int right = 0, left = 0;
  explicit Across(Index cell, Index direction) {
    for (auto [count, side] :
         {std::pair(&right, RightOf(direction)), {&left, RightOf(direction) * -1}})
      for (Index at = cell; *count < SideStreetWidth; ++*count) {
        // Each step starts from the height of the cell found before, so a road that slopes
        // sideways is counted too.
        const auto next = CarNavigator::StreetAt(at + side);
        if (!next) break;
        at = *next;
      }
  }
  bool opensRight() const { return right == SideStreetWidth; }
  bool opensLeft() const { return left == SideStreetWidth; }
  bool isStreet() const { return !opensRight() && !opensLeft(); }
};

/// Returns the cell in the middle of the right lane, or of the whole street if it is narrow.
Index LaneAt(Index cell, Index direction) {
  constexpr int TwoLanes = 5;  // the width in cells from which a street has two lanes
  const Across street(cell, direction);
  if (!street.isStreet()) return cell;
  const int width = street.right + 1 + street.left;
  // In a street 7 cells wide with 3 cells on either side, the offset is 3 - 7 / 4 = 2, one cell
  // short of the right edge. In a street 3 wide, from its right edge, it is (0 - 2) / 2 = -1, the
  // middle.
  const int offset = width < TwoLanes ? (street.right - street.left) / 2 : street.right - width / 4;
  return CarNavigator::StreetAt(cell + RightOf(direction) * offset).value_or(cell);
}
}  // namespace

std::optional<Index> CarNavigator::StreetAt(Index cell) {
  using Dunmarl::Standing::At, Dunmarl::Standing::Matter;
  constexpr int Headroom = 2;  // free cells that a car needs above the road
  for (int step : {0, 1, -1}) {
    const Index street = cell + Index(0, step, 0);
    const std::uint16_t block = Engine::PositionToVoxelInfo(street.ToVector3()).GetVoxel();
    if (block != Engine::usefulIDs.roadBlockID && block != Engine::usefulIDs.roadLineBlockID)
      continue;
    bool isFree = true;
    for (int y = 1; y <= Headroom; ++y)
      isFree = isFree && At((street + Index(0, y, 0)).ToVector3()) == Matter::Air;
    if (isFree) return street;
  }
  return std::nullopt;
}

bool CarNavigator::Enter(Index street) {
  constexpr int MinLength = 14;  // cells of road that a new car needs in front of it
  const auto begin = StreetAt(street);
  if (!begin) return false;
  Index direction{0, 0, 1};
  for (int turns = engine::Random::Range(0, 4); turns > 0; --turns) direction = RightOf(direction);
  for (int tries = 0; tries < 4; ++tries, direction = RightOf(direction)) {
    if (!Across(*begin, direction).isStreet()) continue;
    const Index lane = LaneAt(*begin, direction);
    std::optional<Index> at = lane;
    for (int i = 0; at && i < MinLength; ++i) at = StreetAt(*at + direction);
    if (!at) continue;
    last_ = lane, direction_ = direction;
    position_ = target_ = OnStreet(lane);
    forward_ = direction.ToVector3();
    points_.clear();
    crossing_.reset();
    // Plans the first waypoints and puts the target ahead without moving the car, so that IsOpen
    // tests the road in front from the start.
    Drive(0, 0);
    return true;
  }
  return false;
}

void CarNavigator::Drive(float distance, float seconds) {
  MoveTarget();
  const vec3 toTarget = target_ - position_;
  if (glm::length(toTarget) < 0.1f) return;
  constexpr float TurnSpeed = 150;  // degrees a second
  constexpr float MinGap = 1.5f;    // units that the car keeps from its target point
  const vec3 targetDirection = engine::Normalized(toTarget);
  forward_ = engine::RotateTowards(engine::LookRotation(forward_),
                                   engine::LookRotation(targetDirection), TurnSpeed * seconds) *
             engine::Forward;
  // Slows the car in bends: at 60 degrees off the target it covers 0.5 * 0.5 = a quarter of the
  // distance, and from 90 degrees on it turns on the spot.
  const float alignment = std::max(glm::dot(forward_, targetDirection), 0.0f);
  position_ +=
      forward_ * std::clamp(glm::length(toTarget) - MinGap, 0.0f, distance * alignment * alignment);
}

void CarNavigator::MoveTarget() {
  constexpr int MaxPoints = 8;  // ends the loop if the street is gone
  float left = TargetDistance - glm::distance(position_, target_);
  // With no road around last_, Plan adds the same cell again and again, and `left` doesn't shrink.
  for (int i = 0; left > 0 && i < MaxPoints; ++i) {
    if (points_.empty()) Plan();
    const Point next = points_.front();
    // The waypoints of one crossing share its centre, so the car has to be let in once, not again
    // at the exit.
    if (next.crossing && next.crossing != crossing_) {
      crossing_ = next.crossing;
      isLetIn = false;
    }
    // The target stays put here, and the car stops MinGap short of it.
    if (next.crossing && !isLetIn) return;
    const vec3 offset = next.position - target_;
    const float length = glm::length(offset);
    target_ += engine::Normalized(offset) * std::min(left, length);
    if (left < length) return;
    left -= length;
    points_.pop_front();
    if (!next.crossing) crossing_.reset();
  }
}

bool CarNavigator::IsOpen() const { return StreetAt(CellBelow(target_)).has_value(); }

void CarNavigator::TurnRound() {
  const Index here = StreetAt(CellBelow(position_)).value_or(last_);
  // Uses the car's own heading, because direction_ belongs to the last planned waypoint and may
  // already be that of a turn ahead.
  const bool alongX = std::abs(forward_.x) > std::abs(forward_.z);
  direction_ = alongX ? Index(forward_.x > 0 ? -1 : 1, 0, 0) : Index(0, 0, forward_.z > 0 ? -1 : 1);
  points_.clear();
  crossing_.reset();
  Add(LaneAt(here, direction_));
  target_ = points_.front().position;
}

// Waypoints

void CarNavigator::Add(Index cell, std::optional<vec3> crossing) {
  points_.push_back({OnStreet(cell), crossing});
  last_ = cell;
}

void CarNavigator::Plan() {
  Index at = last_;
  for (int row = 0; row < WaypointSpacing; ++row) {
    const auto next = StreetAt(at + direction_);
    const bool goesOn = next && Across(*next, direction_).isStreet();
    // For a crossing that begins 3 cells ahead, this adds a waypoint after 2 cells. The next call
    // then meets the crossing in row 0.
    if (!goesOn && row > 0) break;  // drive up to the crossing or dead end first
    if (!next) {
      direction_ = direction_ * -1;
      return Add(LaneAt(at, direction_));
    }
    if (!goesOn) return PlanCrossing(*next);
    at = *next;
  }
  Add(LaneAt(at, direction_));
}

void CarNavigator::PlanCrossing(Index mouth) {
  const Across street(last_, direction_);
  std::vector<Index> rows;
  bool opensRight = false, opensLeft = false;
  std::optional<Index> onward = mouth;
  // Collects the rows of the crossing, at least the mouth itself. Afterwards `onward` is the first
  // cell of the street beyond, or none if the road ends.
  while (onward && std::ssize(rows) < MaxCrossingWidth) {
    const Across across(*onward, direction_);
    if (across.isStreet()) break;
    opensRight |= across.opensRight();
    opensLeft |= across.opensLeft();
    rows.push_back(*onward);
    onward = StreetAt(*onward + direction_);
  }
  const int wide = int(rows.size());
  if (wide == MaxCrossingWidth)
    return Add(rows[WaypointSpacing]);  // a paved square: go straight on

  // Shifts from the lane to the middle of the street: with 1 cell to the right and 5 to the left,
  // by (1 - 5) / 2 = -2.
  const vec3 middle =
      OnStreet(rows[wide / 2] + RightOf(direction_) * ((street.right - street.left) / 2));
  struct Exit {
    Index direction, corner;
  };
  std::vector<Exit> exits;
  if (onward) exits.push_back({direction_, *onward});
  // A right turn enters the near lane of the side street, a left turn the far one: with 8 rows,
  // these are rows 2 and 5.
  if (opensRight) exits.push_back({RightOf(direction_), rows[wide / 4]});
  if (opensLeft) exits.push_back({RightOf(direction_) * -1, rows[wide - 1 - wide / 4]});
  if (exits.empty()) {
    direction_ = direction_ * -1;
    return Add(LaneAt(last_, direction_));
  }
  const Exit exit = exits[engine::Random::Range(0, int(exits.size()))];
  if (exit.direction == direction_) return Add(LaneAt(*onward, direction_), middle);
  direction_ = exit.direction;
  Add(exit.corner, middle);
  Index out = exit.corner;
  // Follows the side street out of the crossing until its own width can be measured, which LaneAt
  // needs to find the lane.
  for (int i = 0; i < MaxCrossingWidth && !Across(out, direction_).isStreet(); ++i) {
    const auto next = StreetAt(out + direction_);
    if (!next) break;
    out = *next;
  }
  Add(LaneAt(out, direction_), middle);
}
