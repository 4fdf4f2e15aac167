#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/bodies/body.h"

/// Returns the distance from `from` down to the water surface, negative under water. Returns none
/// if there is no water within `reach`.
std::optional<float> WaterBelow(engine::vec3 from, float reach);

/// A point of a vehicle that a spring holds above ground or water, like a wheel's suspension.
struct HoverPoint {
  /// The hover point's position in the vehicle's space; keep it above the origin.
  engine::vec3 at{0};
  float hoverHeight = 2;  // the length of the downward ray
  DESCRIBE(HoverPoint, void, at, hoverHeight)

  // Results of the last call of `Feel`
  float below = 0;  // the distance to ground or water; `hoverHeight` if the ray hit nothing
  bool onWater = false;

  /// Casts a ray down from this hover point, and updates `below` and `onWater`. If the ground is
  /// higher at the offset `ahead`, in world space, `below` is the distance to that ground.
  void Feel(const engine::Object& vehicle, engine::vec3 ahead = engine::vec3(0));
  /// True if this hover point's last downward raycast hit ground or water.
  bool Carried() const { return below < hoverHeight; }
};

/// The spring that all hover points of a vehicle share.
struct HoverForce {
  float hoverForce = 1000;  // a point's force at distance 0, falling to 0 at `hoverHeight`
  float damping = 0;  // the spring's damping force per unit/s of a hover point's vertical speed
  /// The points already rise for steps that they will reach within this many seconds.
  float lookAhead = 0;

  /// Applies the forces of one physics step. Returns how many points found ground or water.
  int Lift(engine::Body& body, std::span<HoverPoint> points) const;
};
