#pragma once

#include <span>

#include "engine/core/ref.h"
#include "vehicles/rails/route.h"

class TrainMountable;

namespace Rails {

/// The motion of one train: coupled cars on one stretch of track, led by the first car. It needs no
/// scene.
///
///   Convoy convoy(track, {point, forward}, {.length = 2});
///   convoy.Step(track, 1, 0.02f);
///   vec3 there = convoy.PoseOf(0).position;
class Convoy {
 public:
  static constexpr float MaxSpeed = 7, MaxSpeedInBends = 4.2f;  // units a second
  /// How fast the train speeds up, brakes and slows down by itself, in units a second².
  static constexpr float Acceleration = 2.5f, Braking = 5, Friction = 2;

  struct Car {
    float length = 2;  // the car's length in units, including half of each coupling
    engine::Ref<TrainMountable> vehicle = {};  // the car's component in the scene
    bool turned = false;                       // true if the car faces the rear of the train
    /// Units by which the car is behind its proper place in the train; shrinks as the train runs.
    double lag = 0;
  };
  struct Pose {
    engine::vec3 position{0}, forward{0};
  };

  Convoy() = default;
  /// Makes a train of one car on the rails at `pose`. Without rails there, `OnRails` is false.
  Convoy(const Track& track, Pose pose, Car first);

  std::vector<Car>& Cars() { return cars_; }
  bool OnRails() const { return !route_.Empty(); }
  /// The speed in units a second, negative in reverse.
  float Speed() const { return speed_; }
  /// The position of the train's front along its stretch of track, in units. It grows as the train
  /// runs forward.
  double Distance() const { return front_; }
  Pose PoseOf(std::size_t index) const;

  /// Advances the train by `seconds`. The sign of `throttle` is the direction to drive in, and 0
  /// coasts. The train brakes before the end of the track, and before the points in `others`,
  /// which are the ends of other trains.
  void Step(const Track& track, float throttle, float seconds,
            std::span<const engine::vec3> others = {});

  /// Returns the two cells where rails could continue the `side` end of the train's stretch of
  /// track: level, and one lower.
  std::array<Index, 2> Beyond(Route::Side side) const;
  /// Whether `track` continues beyond the `side` end of the train's stretch of track.
  bool GoesOn(const Track& track, Route::Side side) const {
    return Route(route_).Grow(track, side);
  }

  /// Appends `car` if it stands within `slack` units of the position behind the last car. Returns
  /// whether it did.
  bool Couple(const Track& track, const Car& car, Pose pose, float slack);
  /// Removes the cars from index `from` on, and returns them.
  std::vector<Car> CutOff(std::size_t from);
  /// Whether one of the cars stands on that point of the track.
  bool Covers(engine::vec3 point) const;
  /// Returns the index of the first car that missing rails cut off, or the number of cars if there
  /// is none.
  std::size_t FirstLost(const Track& track) const;

 private:
  /// The distance of the car's rear along the train's stretch of track.
  double RearOf(std::size_t car) const;
  double FreeTrack(const Track& track, Route::Side side, double needed,
                   std::span<const engine::vec3> others);
  float MaxSpeedBeforeBends(Route::Side side) const;

  Route route_;
  double front_ = 0;
  float speed_ = 0;
  std::vector<Car> cars_;
};

}  // namespace Rails
