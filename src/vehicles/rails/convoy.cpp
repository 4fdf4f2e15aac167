/*
 * Moves a train of coupled cars along rails. Positions are distances along route_, rising towards
 * the front: front_ is the front end of the first car, and the other cars' places follow from the
 * lengths ahead of them. Step extends the route in the direction of travel, limits the speed by
 * what it finds and moves front_; PoseOf turns distances back into a place in the world. An empty
 * answer from `track` means a gap in the rails.
 */
#include "vehicles/rails/convoy.h"

namespace Rails {

using engine::vec3;

Convoy::Convoy(const Track& track, Pose pose, Car first)
    : route_(Route::Through(track, pose.position, pose.forward)), cars_{first} {
  if (!OnRails()) return;
  // The pose is the middle of the car, so its front end lies half a length further on. The route
  // then grows until it spans the car or can't grow.
  front_ = route_.Pieces().front().Nearest(pose.position) + first.length / 2;
  while (route_.End() < front_ && route_.Grow(track, Route::Front))
    ;
  while (route_.Begin() > RearOf(0) && route_.Grow(track, Route::Back))
    ;
}

double Convoy::RearOf(std::size_t car) const {
  double rear = front_;
  for (std::size_t i = 0; i <= car && i < cars_.size(); ++i) rear -= cars_[i].length;
  return rear;
}

Convoy::Pose Convoy::PoseOf(std::size_t index) const {
  const Car& car = cars_[index];
  // The car rests on two points 0.3 lengths either side of its middle, so it cuts across bends
  // like a chord. A positive lag shifts it back.
  const double middle = RearOf(index) + car.length / 2 - car.lag, wheels = car.length * 0.3;
  const vec3 front = route_.At(middle + wheels), back = route_.At(middle - wheels);
  const vec3 forward = engine::Normalized(front - back);
  return {(front + back) * 0.5f, car.turned ? -forward : forward};
}

/// Returns how far the train can run forwards or backwards, as `side` says, but no more than
/// `needed`.
double Convoy::FreeTrack(const Track& track, Route::Side side, double needed,
                         std::span<const vec3> others) {
  const double back = RearOf(cars_.size() - 1);
  // Only the route under the train is kept; what lies beyond is laid anew from `track`, so changed
  // rails are noticed.
  route_.Cut(back, front_);
  const std::vector<Route::Piece> under(route_.Pieces().begin(), route_.Pieces().end());
  const bool forward = side == Route::Front;
  auto left = [&] { return forward ? route_.End() - front_ : back - route_.Begin(); };
  auto isOwn = [&](const Route::Piece& piece) {
    return std::ranges::find(under, piece.cell, &Route::Piece::cell) != under.end();
  };
  double free = needed;
  while (left() < free) {
    const double before = left();
    // On a closed loop the growing route comes round to the train's own cells; the free track ends
    // before them.
    if (!route_.Grow(track, side) ||
        isOwn(forward ? route_.Pieces().back() : route_.Pieces().front())) {
      free = before;
      break;
    }
  }
  for (const vec3 other : others)
    if (const auto distance = route_.Find(other)) {
      const double gap = forward ? *distance - front_ : back - *distance;
      if (gap > -0.5) free = std::min(free, gap);
    }
  // No car may run into a gap in the rails. A car that already stands on a gap can leave it.
  for (const Route::Piece& piece : under) {
    if (!track(piece.cell).empty()) continue;
    for (std::size_t i = 0; i < cars_.size(); ++i) {
      const double gap =
          forward ? piece.begin - RearOf(i) - cars_[i].length : RearOf(i) - piece.end;
      if (gap >= 0) free = std::min(free, gap);
    }
  }
  return std::max(free, 0.0);
}

/// Returns the maximum speed from which the train can still slow down for the next bend.
float Convoy::MaxSpeedBeforeBends(Route::Side side) const {
  const double edge = side == Route::Front ? front_ : RearOf(cars_.size() - 1);
  float maxSpeed = MaxSpeed;
  for (const Route::Piece& piece : route_.Pieces()) {
    if (!piece.IsBend()) continue;
    const double gap = side == Route::Front ? piece.begin - edge : edge - piece.end;
    if (gap > -cars_[0].length)
      maxSpeed = std::min(maxSpeed, std::sqrt(MaxSpeedInBends * MaxSpeedInBends +
                                              2 * Acceleration * float(std::max(gap, 0.0))));
  }
  return maxSpeed;
}

void Convoy::Step(const Track& track, float throttle, float seconds, std::span<const vec3> others) {
  if (!OnRails() || (throttle == 0 && speed_ == 0)) return;
  // A moving train keeps its direction until it has stopped, so opposite throttle first brakes and
  // reverses only in a later step.
  const float direction = speed_ != 0 ? speed_ : throttle;
  const Route::Side side = direction > 0 ? Route::Front : Route::Back;
  const float sign = direction > 0 ? 1 : -1, speed = std::abs(speed_);
  const double free = FreeTrack(track, side, speed * speed / (2 * Braking) + 1, others);
  const float maxSpeed = std::min(MaxSpeedBeforeBends(side), std::sqrt(2 * Braking * float(free)));

  const float pull = throttle * sign;  // negative: against the present motion
  // If the limit falls below the present speed, the train slows towards it by at most Braking *
  // seconds a step instead of dropping to it.
  float next = pull > 0   ? std::min(speed + Acceleration * seconds,
                                     std::max(maxSpeed, speed - Braking * seconds))
               : pull < 0 ? speed - Braking * seconds
                          : speed - Friction * seconds;
  next = std::max(std::min(next, std::sqrt(2 * Braking * float(free))), 0.0f);
  const double run = std::min(double(next * seconds), free);
  speed_ = run > 0 ? next * sign : 0;
  front_ += run * sign;
  // Cars close up gradually, by at most a fifth of the distance run: a lag of 0.3 becomes 0.2
  // after 0.5 units.
  for (Car& car : cars_) car.lag -= std::clamp(car.lag, -0.2 * run, 0.2 * run);
}

std::array<Index, 2> Convoy::Beyond(Route::Side side) const {
  const Route::Piece& last =
      side == Route::Front ? route_.Pieces().back() : route_.Pieces().front();
  const Index level = last.cell + last.ends[side];
  return {level, level - Index(0, 1, 0)};
}

bool Convoy::Couple(const Track& track, const Car& car, Pose pose, float slack) {
  if (!OnRails()) return false;
  const double back = RearOf(cars_.size() - 1);
  for (const Route::Piece& piece : route_.Pieces())  // no coupling across a gap in the rails
    if (piece.begin < back + cars_.back().length && piece.end > back && track(piece.cell).empty())
      return false;
  while (route_.Begin() > back - car.length - slack && route_.Grow(track, Route::Back))
    ;
  const auto distance = route_.Find(pose.position);
  // The lag is how far the car stands behind its proper place. With `back` at 10 and length 4 that
  // place is 8, so a car at 7.5 lags by 0.5 and doesn't jump when coupled.
  const double lag = distance ? back - car.length / 2 - *distance : slack + 1;
  if (std::abs(lag) > slack || route_.Begin() > back - car.length) return false;
  cars_.push_back(car);
  cars_.back().lag = lag;
  // PoseOf reads `turned`, so it must be false while the car's heading is compared with the
  // route's.
  cars_.back().turned = false;
  cars_.back().turned = dot(pose.forward, PoseOf(cars_.size() - 1).forward) < 0;
  return true;
}

// `from` may not exceed the number of cars. Keep it above 0 for a train that runs on, as
// MaxSpeedBeforeBends reads the first car.
std::vector<Convoy::Car> Convoy::CutOff(std::size_t from) {
  std::vector<Car> rest(cars_.begin() + std::ptrdiff_t(from), cars_.end());
  cars_.resize(from);
  return rest;
}

bool Convoy::Covers(vec3 point) const {
  const auto distance = route_.Find(point);
  return distance && *distance<front_&& * distance> RearOf(cars_.size() - 1);
}

// Returns the first car that has a gap in the rails under a car ahead of it, or the number of cars
// if there is none, with which CutOff removes nothing. The leading car is never lost.
std::size_t Convoy::FirstLost(const Track& track) const {
  for (std::size_t i = 1; i < cars_.size(); ++i)
    for (const Route::Piece& piece : route_.Pieces())
      if (piece.begin >= RearOf(i - 1) && piece.begin < front_ && track(piece.cell).empty())
        return i;
  return cars_.size();
}

}  // namespace Rails
