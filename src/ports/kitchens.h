#pragma once

#include <string>
#include <vector>

#include "common/core/port.h"

/// The kitchens, where the player cooks for customers.
struct Kitchens : Common::Port<Kitchens> {
  virtual ~Kitchens() = default;
  /// Such as "pizza.oven".
  virtual std::vector<std::string> GetAllDevicesKeys() { return {}; }
};
