#pragma once

#include <optional>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/math.h"

/// Searches the loaded land for a free spot on natural ground, away from roads and buildings.
struct NaturalPlace {
  /// The surroundings that are preferred for the spot.
  enum class Liking { Tree, Shore, Height, Meadow } liking = Liking::Meadow;
  float nearest = 9, farthest = 26;  // the spot's least and greatest distance from Find's `from`
  /// How many cells must be free on each side of the spot. More than one cell away from the spot,
  /// the ground may be a cell higher or lower.
  int room = 1;
  DESCRIBE(NaturalPlace, void, liking, nearest, farthest, room)

  /// Returns a position on the ground near `from` and away from `others`, preferably in the
  /// direction `forward`; nullopt if none is found.
  std::optional<engine::vec3> Find(engine::vec3 from, engine::vec3 forward,
                                   const std::vector<engine::vec3>& others) const;
  /// Whether a spot that Find returned is now blocked or has lost its ground. False while its chunk
  /// isn't loaded.
  bool IsSpoilt(engine::vec3 position) const;

 private:
  bool IsFree(engine::vec3 position) const;
  /// Scores how well the position suits `liking`; higher is better.
  float Score(engine::vec3 position, engine::vec3 from) const;
};
DESCRIBE_ENUM_IN(NaturalPlace, Liking, Tree, Shore, Height, Meadow)
