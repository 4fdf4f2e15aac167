// Pathfinding for ships: a grid of the navigable water around the player, with the paths that lead
// to him. All ships share one chart, which is rebuilt as he moves.
//
//   if (auto next = SeaChart::Current().Next(ship)) navigator.SetDestination(*next);
#pragma once

#include <optional>
#include <vector>

#include "engine/core/math.h"

class SeaChart {
 public:
  /// Returns the chart of navigable water around the player, rebuilding it if it is out of date.
  static const SeaChart& Current();

  /// True if `position` is deep water with no shore close by. False outside the chart or the loaded
  /// chunks.
  bool IsNavigable(engine::vec3 position) const;
  /// The length of the path from `position` to the water nearest to the player; none if there is no
  /// path.
  std::optional<float> PathLengthFrom(engine::vec3 position) const;
  enum class Course { ToPlayer, Away };
  /// The next waypoint from `position` towards the player or away from him; for a ship in shallow
  /// water, the way back to deep water. None outside the chart, or far from navigable water.
  std::optional<engine::vec3> Next(engine::vec3 position, Course course = Course::ToPlayer) const;
  /// The navigable position that is nearest to the player; none if there is no sea around.
  std::optional<engine::vec3> PositionNearPlayer() const;
  /// A random spawn position at sea, between `nearest` and `farthest` from the player and with a
  /// path to him; none if no such position is found. It is out of his sight if possible; otherwise
  /// a fog bank is spawned to hide it.
  std::optional<engine::vec3> SpawnPosition(float nearest, float farthest) const;
  /// Spawns a fog bank that hides a ship for some seconds, while it appears or disappears.
  static void HideInFog(engine::vec3 position);
  /// The height of the sea's surface.
  float surface() const { return surface_; }

 private:
  /// A cell of the chart is `Cell` units wide. The chart is `Side` cells wide: `Half` on each side
  /// of its middle cell.
  static constexpr int Cell = 2, Half = 32, Side = 2 * Half + 1;

  void Draw(engine::vec3 around);
  void KeepOffShores();
  void FindPaths();
  std::optional<int> At(engine::vec3 position) const;
  engine::vec3 PositionOf(int cell) const;
  /// Calls `visit(neighbour, its distance)` for the eight neighbours of `cell`.
  template <class Visit>
  static void Around(int cell, const Visit& visit);

  engine::vec3 middle_{0};
  float surface_ = 0;
  std::vector<char> open_;  // whether a ship can sail on each cell of the chart
  std::vector<float>
      pathLengths_;  // each cell's path length to the player; negative if there is no path
};
