#pragma once

#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/describe.h"

/// A kind of animal that spawns in a world's wild.
struct WildAnimal {
  std::string name;  // the name of the animal's folder in content/mobs/
  float weight = 1;  // how often this kind of animal spawns, relative to the other kinds
  int spawn_count_from = 2, spawn_count_to = 5;  // the smallest and largest size of a group
  float yRot = 0;  // the yaw that each animal spawns with, in degrees; 0 means a random yaw
  DESCRIBE(WildAnimal, void, name, weight, spawn_count_from, spawn_count_to, yRot)
};

struct WildAnimals : Common::Port<WildAnimals> {
  virtual ~WildAnimals() = default;
  /// Returns the kinds of wild animal that are set for the current world. An empty list means that
  /// all animals that suit its landscape spawn.
  virtual std::vector<WildAnimal> OfThisWorld() { return {}; }
};
