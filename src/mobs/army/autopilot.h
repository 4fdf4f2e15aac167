#pragma once

#include <optional>

#include "engine/bodies/body.h"

/// Flies a plane towards a target in wide turns. It keeps its height above the terrain, and steers
/// around what is too high to climb over. It is a field of the FlightSystem.
class Autopilot {
 public:
  float cruiseSpeed = 25, attackSpeed = 31;  // units per second
  float turnRate = 130;                      // degrees per second
  float climbSpeed = 13;                     // units per second, up and down
  DESCRIBE(Autopilot, void, cruiseSpeed, attackSpeed, turnRate, climbSpeed)

  // The orders, which the plane's AI renews in every step
  bool FollowTarget = true;        // true steers to PositionTarget; false flies straight on
  engine::vec3 PositionTarget{0};  // the point to fly to; its height is ignored
  float heightAboveLand = 25;
  float lowest = -INFINITY, ceiling = INFINITY;  // limits of the height in world space
  bool usesAttackSpeed = false;
  /// The point that the nose dips towards; without one it points along the flight path.
  std::optional<engine::vec3> aimsAt;

  /// One physics step: sets the body's heading and velocity, and tilts `model`.
  void Fly(engine::Body& body, engine::Object& model);
  /// Lets the plane spin to the ground.
  void Fall() { isFalling_ = true; }
  bool isFalling() const { return isFalling_; }
  /// The height of the ground, water or building at `position`, not counting trees. It searches
  /// from 24 blocks above `position` to 60 below, and returns none if nothing is loaded there.
  static std::optional<float> TopOfLand(engine::vec3 position);

 private:
  void ScanTerrain(const engine::Object& plane);
  static float HighestTerrainAhead(const engine::Object& plane, float degreesRight);
  void DetectCollision(engine::vec3 position);

  double nextScanTime_ = 0;
  float floor_ = 0;             // the height of the highest terrain below and ahead of the plane
  float avoidSide_ = 0;         // -1 evades to the left, 1 to the right, 0 not at all
  float turn_ = 0, climb_ = 0;  // the plane's turn rate in degrees/s, and climb rate in units/s
  float extraSpeed_ = 0;        // units per second above cruiseSpeed
  float pitch_ = 0;             // degrees that the nose points upwards
  float blockedSeconds_ = 0;    // rises to 1 while an obstacle blocks the plane, else falls to 0
  bool isFalling_ = false;
  engine::vec3 lastPosition_{0};
};
