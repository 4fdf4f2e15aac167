#pragma once

#include <cstdint>
#include <stdexcept>

#include "common/core/conversions.h"

/// The price of a block or of a piece of clothes.
struct CostData {
  std::string id;
  std::string name;
  int cost = 0;
  DESCRIBE(CostData, void, id, name, cost)

  /// Reads `id` as a block id. Throws std::invalid_argument if it isn't such a number.
  std::uint16_t TryToGetNumericId() const {
    if (auto number = ToNumber<std::uint16_t>(id)) return *number;
    throw std::invalid_argument("\"" + id + "\" is no block id");
  }
};
