// Who is met in the wild of the world that is played: all animals that like its landscape, or those
// that the world asks for itself, in a file "animals" of its folder:
//
//   [{"name": "Penguin", "weight": 5, "spawn_count_from": 4, "spawn_count_to": 8}, {"name": "Fox"}]
#pragma once

#include <optional>

#include "mobs/spawning/mobs_container.h"
#include "ports/wild_animals.h"

struct Inhabitant {
  /// As the kind lives by itself.
  explicit Inhabitant(MobsContainer::Kind kind);
  Inhabitant(MobsContainer::Kind kind, WildAnimal habits)
      : kind(std::move(kind)), habits(std::move(habits)) {}

  /// The first is the one that a new player meets.
  static std::vector<Inhabitant> All();

  /// The yaw that each one spawns with, in degrees; none if it is random.
  std::optional<float> Yaw() const {
    return habits.yRot == 0 ? std::nullopt : std::optional(habits.yRot);
  }

  MobsContainer::Kind kind;
  WildAnimal habits;
};
