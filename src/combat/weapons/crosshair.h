// Aim assist: a shot hits the enemies that are visible near the centre of the screen. It never
// turns the camera.
#pragma once

#include <span>
#include <vector>

#include "combat/weapons/weapon.h"

/// Marks an object as a target for the aim assist.
class CrosshairTarget : public engine::Component {
 public:
  DESCRIBE(CrosshairTarget, engine::Component)
};

namespace Crosshair {

struct Target {
  engine::Object* enemy;
  engine::vec3 point;  // where the shot hits the enemy
  float distance;      // the distance from the start of the aim ray to `point`
};
struct Found {
  std::vector<Target> hit;  // the targets that a shot would hit, the nearest first, each once
  bool outOfRange = false;  // all targets in the aim circle are too far away
};
/// Finds the unobstructed targets within `distance` that touch a circle around the screen's centre.
/// The circle's radius is `range` times the screen's height.
Found FindTargets(const Aim& aim, float distance, float range);

/// The convex hull of the points, counter-clockwise.
std::vector<engine::vec2> Outline(std::vector<engine::vec2> points);
/// The distance from `point` to a convex outline; 0 if it lies inside.
float DistanceTo(std::span<const engine::vec2> outline, engine::vec2 point);

}  // namespace Crosshair
