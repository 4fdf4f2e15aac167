#pragma once

#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/describe.h"

/// A kind of animal that a world wants in its wild.
struct WildAnimal {
  std::string name;                              // of its folder in content/mobs/
  float weight = 1;                              // how often it is met, compared with others
  int spawn_count_from = 2, spawn_count_to = 5;  // in a group
  float yRot = 0;  // the yaw that each one spawns with, in degrees; 0 means a random one
  DESCRIBE(WildAnimal, void, name, weight, spawn_count_from, spawn_count_to, yRot)
};

struct WildAnimals : Common::Port<WildAnimals> {
  virtual ~WildAnimals() = default;
  /// Those of the world that is played; none: all that like its landscape.
  virtual std::vector<WildAnimal> OfThisWorld() { return {}; }
};
