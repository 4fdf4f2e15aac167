// Route finding for traffic cars. It reads the cells around the car and has no map, so it works on
// any road blocks, generated or built by the player.
//
//   CarNavigator navigator;
//   navigator.Enter(streetCell);
//   navigator.Drive(speed * seconds, seconds);  // in each physics step
#pragma once

#include <deque>
#include <optional>

#include "voxel/core/index.h"

/// Keeps a car in the right lane, picks a random exit at crossings, and turns round at dead ends.
/// The car chases a target point that runs ahead of it, which rounds the corners.
class CarNavigator {
 public:
  /// Places the car on the lane nearest to that road cell, in a random direction. Returns false if
  /// there is no street there, or only a short one.
  bool Enter(Dunmarl::Index street);
  /// Moves the car by up to `distance` units, and turns it as far as `seconds` allow. It stops
  /// before a crossing until `isLetIn` is set.
  void Drive(float distance, float seconds);
  /// Starts a U-turn into the opposite lane.
  void TurnRound();

  engine::vec3 position() const { return position_; }  // on the road surface
  engine::vec3 forward() const { return forward_; }    // normalised
  /// False if the street just ahead has been dug away or built on.
  bool IsOpen() const;

  /// The centre of the crossing that the car is on or waiting at, or none.
  std::optional<engine::vec3> crossing() const { return crossing_; }
  bool isLetIn = false;  // set it to let the car enter `crossing()`; each new crossing clears it

  /// Returns the road block with headroom at `cell`, or one cell above or below it, or none.
  static std::optional<Dunmarl::Index> StreetAt(Dunmarl::Index cell);

 private:
  struct Point {
    engine::vec3 position;
    std::optional<engine::vec3> crossing{};
  };
  void MoveTarget();
  void Plan();
  void PlanCrossing(Dunmarl::Index mouth);
  void Add(Dunmarl::Index cell, std::optional<engine::vec3> crossing = {});

  engine::vec3 position_{0}, forward_{0, 0, 1}, target_{0};
  std::deque<Point> points_;  // the waypoints ahead of the target point that the car chases
  std::optional<engine::vec3> crossing_;
  Dunmarl::Index last_;                // the last waypoint's cell
  Dunmarl::Index direction_{0, 0, 1};  // the direction of travel from there
};
