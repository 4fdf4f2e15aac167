#include "vehicles/rails/convoy.h"

namespace Rails {

using engine::vec3;

Convoy::Convoy(const Track& track, Pose stands, Car first)
    : way_(Way::Through(track, stands.position, stands.forward)), cars_{first} {
  if (!OnRails()) return;
  front_ = way_.Pieces().front().Nearest(stands.position) + first.length / 2;
  while (way_.End() < front_ && way_.Grow(track, Way::Front))
    ;
  while (way_.Begin() > Behind(0) && way_.Grow(track, Way::Back))
    ;
}

double Convoy::Behind(std::size_t car) const {
  double place = front_;
  for (std::size_t i = 0; i <= car && i < cars_.size(); ++i) place -= cars_[i].length;
  return place;
}

Convoy::Pose Convoy::PoseOf(std::size_t car) const {
  const Car& one = cars_[car];
  const double middle = Behind(car) + one.length / 2 - one.lag, wheels = one.length * 0.3;
  const vec3 front = way_.At(middle + wheels), back = way_.At(middle - wheels);
  const vec3 forward = engine::Normalized(front - back);
  return {(front + back) * 0.5f, one.turned ? -forward : forward};
}

/// How far it can run to that side, if that is less than wanted.
double Convoy::Free(const Track& track, Way::Side side, double wanted,
                    std::span<const vec3> others) {
  const double back = Behind(cars_.size() - 1);
  way_.Cut(back, front_);
  const std::vector<Way::Piece> under(way_.Pieces().begin(), way_.Pieces().end());
  const bool ahead = side == Way::Front;
  auto left = [&] { return ahead ? way_.End() - front_ : back - way_.Begin(); };
  auto isOwn = [&](const Way::Piece& piece) {
    return std::ranges::find(under, piece.cell, &Way::Piece::cell) != under.end();
  };
  double free = wanted;
  while (left() < free) {
    const double before = left();
    if (!way_.Grow(track, side) || isOwn(ahead ? way_.Pieces().back() : way_.Pieces().front())) {
      free = before;
      break;
    }
  }
  for (const vec3 other : others)
    if (const auto place = way_.Find(other)) {
      const double gap = ahead ? *place - front_ : back - *place;
      if (gap > -0.5) free = std::min(free, gap);
    }
  // No car runs into a hole in the track. One that stands on it gets out.
  for (const Way::Piece& piece : under) {
    if (!track(piece.cell).empty()) continue;
    for (std::size_t i = 0; i < cars_.size(); ++i) {
      const double gap = ahead ? piece.begin - Behind(i) - cars_[i].length : Behind(i) - piece.end;
      if (gap >= 0) free = std::min(free, gap);
    }
  }
  return std::max(free, 0.0);
}

/// The most speed that leaves time to slow down for the next bend.
float Convoy::Allowed(Way::Side side) const {
  const double edge = side == Way::Front ? front_ : Behind(cars_.size() - 1);
  float allowed = Fastest;
  for (const Way::Piece& piece : way_.Pieces()) {
    if (!piece.IsBend()) continue;
    const double gap = side == Way::Front ? piece.begin - edge : edge - piece.end;
    if (gap > -cars_[0].length)
      allowed = std::min(allowed, std::sqrt(FastestInBends * FastestInBends +
                                            2 * Power * float(std::max(gap, 0.0))));
  }
  return allowed;
}

void Convoy::Step(const Track& track, float wish, float seconds, std::span<const vec3> others) {
  if (!OnRails() || (wish == 0 && speed_ == 0)) return;
  const float way = speed_ != 0 ? speed_ : wish;
  const Way::Side side = way > 0 ? Way::Front : Way::Back;
  const float sign = way > 0 ? 1 : -1, speed = std::abs(speed_);
  const double free = Free(track, side, speed * speed / (2 * Brakes) + 1, others);
  const float most = std::min(Allowed(side), std::sqrt(2 * Brakes * float(free)));

  const float pull = wish * sign;  // below 0: the driver wants back
  float next = pull > 0
                   ? std::min(speed + Power * seconds, std::max(most, speed - Brakes * seconds))
               : pull < 0 ? speed - Brakes * seconds
                          : speed - Friction * seconds;
  next = std::max(std::min(next, std::sqrt(2 * Brakes * float(free))), 0.0f);
  const double run = std::min(double(next * seconds), free);
  speed_ = run > 0 ? next * sign : 0;
  front_ += run * sign;
  for (Car& car : cars_) car.lag -= std::clamp(car.lag, -0.2 * run, 0.2 * run);
}

std::array<Index, 2> Convoy::Beyond(Way::Side side) const {
  const Way::Piece& last = side == Way::Front ? way_.Pieces().back() : way_.Pieces().front();
  const Index level = last.cell + last.ends[side];
  return {level, level - Index(0, 1, 0)};
}

bool Convoy::Couple(const Track& track, const Car& car, Pose stands, float slack) {
  if (!OnRails()) return false;
  const double back = Behind(cars_.size() - 1);
  for (const Way::Piece& piece : way_.Pieces())  // nothing is pulled over a hole
    if (piece.begin < back + cars_.back().length && piece.end > back && track(piece.cell).empty())
      return false;
  while (way_.Begin() > back - car.length - slack && way_.Grow(track, Way::Back))
    ;
  const auto place = way_.Find(stands.position);
  const double lag = place ? back - car.length / 2 - *place : slack + 1;
  if (std::abs(lag) > slack || way_.Begin() > back - car.length) return false;
  cars_.push_back(car);
  cars_.back().lag = lag;
  cars_.back().turned = false;
  cars_.back().turned = dot(stands.forward, PoseOf(cars_.size() - 1).forward) < 0;
  return true;
}

std::vector<Convoy::Car> Convoy::CutOff(std::size_t from) {
  std::vector<Car> rest(cars_.begin() + std::ptrdiff_t(from), cars_.end());
  cars_.resize(from);
  return rest;
}

bool Convoy::Covers(vec3 point) const {
  const auto place = way_.Find(point);
  return place && *place<front_&& * place> Behind(cars_.size() - 1);
}

std::size_t Convoy::FirstLost(const Track& track) const {
  for (std::size_t i = 1; i < cars_.size(); ++i)
    for (const Way::Piece& piece : way_.Pieces())
      if (piece.begin >= Behind(i - 1) && piece.begin < front_ && track(piece.cell).empty())
        return i;
  return cars_.size();
}

}  // namespace Rails
