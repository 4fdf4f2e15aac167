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
  engine::vec3 at{0};     // the local position; keep it above the vehicle's origin
  float hoverHeight = 2;  // the length of the downward ray
  DESCRIBE(HoverPoint, void, at, hoverHeight)

  // Results of the last call of `Feel`
  float below = 0;  // the distance to ground or water; `hoverHeight` if the ray hit nothing
  bool onWater = false;

  /// Casts the ray down and updates `below` and `onWater`.
  void Feel(const engine::Object& vehicle);
  /// True if the last ray found ground or water.
  bool Carried() const { return below < hoverHeight; }
};

/// The spring that all hover points of a vehicle share.
struct HoverForce {
  float hoverForce = 1000;  // a point's force at distance 0, falling to 0 at `hoverHeight`
  float damping = 0;        // force against each unit a second of a point's vertical speed

  /// Applies the forces of one physics step. Returns how many points found ground or water.
  int Lift(engine::Body& body, std::span<HoverPoint> points) const;
};
