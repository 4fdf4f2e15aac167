#pragma once

#include <optional>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/math.h"

/// Finds places in the loaded land where something can stand that the player didn't build: on
/// ground as it grew, apart from all that somebody put there.
struct NaturalPlace {
  /// What makes one place better than another.
  enum class Liking { Tree, Shore, Height, Meadow } liking = Liking::Meadow;
  float nearest = 9, farthest = 26;  // from whom it is looked for
  /// Free cells to each side. From the second one on the ground may be a step higher or lower.
  int room = 1;
  DESCRIBE(NaturalPlace, void, liking, nearest, farthest, room)

  /// On the ground, apart from the others; before him rather than behind him. None if there is none
  /// now.
  std::optional<engine::vec3> Find(engine::vec3 from, engine::vec3 ahead,
                                   const std::vector<engine::vec3>& others) const;
  /// The land there is loaded, and something is in the way, or the ground is gone.
  bool IsSpoilt(engine::vec3 place) const;

 private:
  bool IsFree(engine::vec3 place) const;
  float Charm(engine::vec3 place, engine::vec3 from) const;
};
DESCRIBE_ENUM_IN(NaturalPlace, Liking, Tree, Shore, Height, Meadow)
