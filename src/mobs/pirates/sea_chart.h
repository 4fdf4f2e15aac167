// Where around the player ships have room, and how they get to him: the way round an island is
// found on the chart. All ships share one, which is drawn anew as he moves.
//
//   if (auto next = SeaChart::Now().Next(ship)) navigator.SetDestination(*next);
#pragma once

#include <optional>
#include <vector>

#include "engine/core/math.h"

class SeaChart {
 public:
  /// Around the player, no older than some seconds.
  static const SeaChart& Now();

  /// Deep water, with no land close by. False beyond the loaded land.
  bool HasRoom(engine::vec3 place) const;
  /// How far it is to the water nearest to the player, for a ship. None if no ship gets there.
  std::optional<float> WayFrom(engine::vec3 place) const;
  /// The next stretch of that way. A ship that was pushed out of the fairway is led back into it.
  std::optional<engine::vec3> Next(engine::vec3 place) const;
  /// Where a ship lies nearest to the player.
  std::optional<engine::vec3> Mooring() const;
  /// Out at sea, so far from the player, and with a way to him: where he doesn't look, or else in a
  /// bank of fog that hides who comes from there.
  std::optional<engine::vec3> Offing(float nearest, float farthest) const;
  /// How high the water stands.
  float surface() const { return surface_; }

 private:
  static constexpr int Cell = 2, Half = 32, Side = 2 * Half + 1;  // units; cells from the middle

  void Draw(engine::vec3 around);
  void FindFairway();
  void FindWays();
  std::optional<int> At(engine::vec3 place) const;
  engine::vec3 PlaceOf(int cell) const;
  /// Calls `visit(neighbour, its distance)` for the eight around it.
  template <class Visit>
  static void Around(int cell, const Visit& visit);

  engine::vec3 middle_{0};
  float surface_ = 0;
  std::vector<char> open_;   // by cell
  std::vector<float> ways_;  // below 0: there is none
};
