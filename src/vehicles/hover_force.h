#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/bodies/body.h"

/// How far the water's surface is below a place; less than nothing in it. None without water.
std::optional<float> WaterBelow(engine::vec3 from, float reach);

/// A point of a vehicle that is held above the ground, and above water.
struct HoverPoint {
  engine::vec3 at{0};     // in the vehicle's space; above its origin
  float hoverHeight = 2;  // as far down it feels what is below
  DESCRIBE(HoverPoint, void, at, hoverHeight)

  // As of the last step
  float below = 0;  // how far it is to the ground or water; `hoverHeight` if there is none
  bool onWater = false;

  void Feel(const engine::Object& vehicle);
  bool Carried() const { return below < hoverHeight; }
};

/// How strongly the points push, for the whole vehicle.
struct HoverForce {
  float hoverForce = 1000;  // of each point at the ground; none at its full height
  float damping = 0;        // of each point's speed up and down

  /// For each physics step. Answers how many points are carried.
  int Lift(engine::Body& body, std::span<HoverPoint> points) const;
};
