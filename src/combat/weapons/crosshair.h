// Aim assist: a shot finds its way to whoever is seen near the middle of the picture. It never
// turns the view.
#pragma once

#include <span>
#include <vector>

#include "combat/weapons/weapon.h"

/// On whatever the player is helped to hit.
class CrosshairTarget : public engine::Component {
 public:
  DESCRIBE(CrosshairTarget, engine::Component)
};

namespace Crosshair {

struct Target {
  engine::Object* enemy;
  engine::vec3 point;  // that the shot hits
  float distance;      // from the player
};
struct Found {
  std::vector<Target> hit;  // the nearest first, each once
  bool outOfRange = false;  // there is somebody, but too far away
};
/// Looks for targets inside or at the edge of a circle around the middle, `range` of the picture's
/// height wide. Whoever is behind something else isn't found.
Found FindTargets(const Aim& aim, float distance, float range);

/// The corners of the smallest convex outline around some points, counter-clockwise.
std::vector<engine::vec2> Outline(std::vector<engine::vec2> points);
/// 0 inside.
float DistanceTo(std::span<const engine::vec2> outline, engine::vec2 point);

}  // namespace Crosshair
