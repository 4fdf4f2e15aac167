#pragma once

#include <optional>

#include "common/core/port.h"

/// Tells pets which resource they lay as eggs. In an edition without crafting they lay none.
struct PetEggs : Common::Port<PetEggs> {
  struct Kind {
    int resource;
    int timeLimit;  // the cooldown in seconds between two eggs of a pet
  };
  virtual ~PetEggs() = default;
  virtual std::optional<Kind> Egg() { return {}; }
};
