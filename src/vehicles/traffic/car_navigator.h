// How a car finds its way along streets. It reads the cells around it and knows no map, so it
// drives on whatever the landscape or the player has built of a street's blocks.
//
//   CarNavigator way;
//   if (way.Enter(cellOfTheStreet)) way.Drive(speed * seconds, seconds);  // and again, each
//   physics step
#pragma once

#include <deque>
#include <optional>

#include "voxel/core/index.h"

/// It keeps to the right half, takes any way at a crossing, and turns round where the street ends.
/// A point runs ahead from lane to lane, and the car follows it: so its bends are round.
class CarNavigator {
 public:
  /// Begins on the lane nearest to that cell. False unless one can drive from there for a while.
  bool Enter(Dunmarl::Index street);
  /// Goes on by so many units, or less before a crossing that it may not enter.
  void Drive(float distance, float seconds);
  /// Into the other lane, and back to where it came from.
  void TurnRound();

  engine::vec3 place() const { return place_; }  // on the street
  engine::vec3 ahead() const { return ahead_; }  // of length 1
  /// Someone has dug the street away before it, or has built there.
  bool IsOpen() const;

  /// The middle of the crossing that it is on, or waits for as long as it isn't `isLetIn`.
  std::optional<engine::vec3> crossing() const { return crossing_; }
  bool isLetIn = false;

  /// A street's cell with room to drive above, in that column: at that height, or a step away.
  static std::optional<Dunmarl::Index> StreetAt(Dunmarl::Index cell);

 private:
  struct Point {
    engine::vec3 place;
    std::optional<engine::vec3> crossing{};
  };
  void MoveTarget();
  void Plan();
  void PlanCrossing(Dunmarl::Index mouth);
  void Add(Dunmarl::Index cell, std::optional<engine::vec3> crossing = {});

  engine::vec3 place_{0}, ahead_{0, 0, 1}, target_{0};
  std::deque<Point> points_;  // that the target goes through next
  std::optional<engine::vec3> crossing_;
  Dunmarl::Index last_, way_{0, 0, 1};  // the cell below the last of them, and where to from there
};
