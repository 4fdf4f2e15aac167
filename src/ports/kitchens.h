#pragma once

#include <string>
#include <vector>

#include "common/core/port.h"

/// The restaurant game, in which the player cooks for customers.
struct Kitchens : Common::Port<Kitchens> {
  virtual ~Kitchens() = default;
  /// Returns the settings keys of all kitchen devices, such as "pizza.oven".
  virtual std::vector<std::string> GetAllDevicesKeys() { return {}; }
};
