#pragma once

#include <optional>

#include "common/core/port.h"

/// What pets lay. Without crafting there is nothing to do with it.
struct PetEggs : Common::Port<PetEggs> {
  struct Kind {
    int resource;
    int timeLimit;  // seconds from one egg of a pet to its next
  };
  virtual ~PetEggs() = default;
  virtual std::optional<Kind> Egg() { return {}; }
};
