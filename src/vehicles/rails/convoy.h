#pragma once

#include <span>

#include "engine/core/ref.h"
#include "vehicles/rails/way.h"

class TrainMountable;

namespace Rails {

/// Cars that run coupled to each other along one way, which the first one leads. Needs no scene.
///
///   Convoy convoy(track, {point, forward}, {.length = 2});
///   convoy.Step(track, 1, 0.02f);
///   vec3 there = convoy.PoseOf(0).position;
class Convoy {
 public:
  static constexpr float Fastest = 7, FastestInBends = 4.2f;      // units a second
  static constexpr float Power = 2.5f, Brakes = 5, Friction = 2;  // units a second, each second

  struct Car {
    float length = 2;                       // with its half of both couplings
    engine::Ref<TrainMountable> part = {};  // what is seen of it
    bool turned = false;                    // looks back
    double lag = 0;  // how far it is behind its place; it catches up as it runs
  };
  struct Pose {
    engine::vec3 position{0}, forward{0};
  };

  Convoy() = default;
  /// Stands there along the rails, if there are some.
  Convoy(const Track& track, Pose stands, Car first);

  std::vector<Car>& Cars() { return cars_; }
  bool OnRails() const { return !way_.Empty(); }
  /// Forward, units a second.
  float Speed() const { return speed_; }
  /// How far it has run, forward less backward.
  double Distance() const { return front_; }
  Pose PoseOf(std::size_t car) const;

  /// Runs on for a moment. `wish` is where the driver wants to go, from -1 to 1. It stops softly
  /// before the end of the track, and before the points where others stand.
  void Step(const Track& track, float wish, float seconds,
            std::span<const engine::vec3> others = {});

  /// The cells where more rails could join the last ones before it, or behind it.
  std::array<Index, 2> Beyond(Way::Side side) const;
  /// So they would, on that track.
  bool GoesOn(const Track& track, Way::Side side) const { return Way(way_).Grow(track, side); }

  /// Takes in a car that stands behind, as far as `slack` from its place there.
  bool Couple(const Track& track, const Car& car, Pose stands, float slack);
  /// Takes them away, from that one on.
  std::vector<Car> CutOff(std::size_t from);
  /// One of its cars stands at that point of the track.
  bool Covers(engine::vec3 point) const;
  /// The first car behind a place where the rails are gone, or their number.
  std::size_t FirstLost(const Track& track) const;

 private:
  double Behind(std::size_t car) const;  // the place of its back
  double Free(const Track& track, Way::Side side, double wanted,
              std::span<const engine::vec3> others);
  float Allowed(Way::Side side) const;

  Way way_;
  double front_ = 0;
  float speed_ = 0;
  std::vector<Car> cars_;
};

}  // namespace Rails
