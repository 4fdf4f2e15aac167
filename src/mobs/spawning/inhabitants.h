// The spawn table of the current world. It holds all animals that live in the world's landscape,
// unless the world's folder has a file "animals" with a list of its own:
//
//   [{"name": "Penguin", "weight": 5, "spawn_count_from": 4, "spawn_count_to": 8}, {"name": "Fox"}]
#pragma once

#include <optional>

#include "mobs/spawning/mobs_container.h"
#include "ports/wild_animals.h"

struct Inhabitant {
  /// Takes the weight and the group size from the kind's own MobSpawnConfig.
  explicit Inhabitant(MobsContainer::Kind kind);
  Inhabitant(MobsContainer::Kind kind, WildAnimal habits)
      : kind(std::move(kind)), habits(std::move(habits)) {}

  /// Builds the current world's spawn table.
  static std::vector<Inhabitant> All();

  /// The yaw that mobs of this kind spawn with, in degrees; none if it is random.
  std::optional<float> Yaw() const {
    return habits.yRot == 0 ? std::nullopt : std::optional(habits.yRot);
  }

  MobsContainer::Kind kind;
  WildAnimal habits;
};
