#pragma once

#include <string>

#include "common/core/port.h"

namespace Dunmarl {

/// The chests of the landscape.
struct Chests : Common::Port<Chests> {
  virtual ~Chests() = default;
  /// False for a cell whose chest was opened, by its global index.
  virtual bool CanPutChestThere(const std::string& /*globalVoxelId*/) { return true; }
};

}  // namespace Dunmarl
