#pragma once

#include <string>

#include "common/core/port.h"

namespace Dunmarl {

/// Tells the terrain generator which treasure chests were already opened.
struct Chests : Common::Port<Chests> {
  virtual ~Chests() = default;
  /// Returns false if the chest of that cell was opened. The id is VoxelInfo::GetGlobalIndex.
  virtual bool CanPutChestThere(const std::string& /*globalVoxelId*/) { return true; }
};

}  // namespace Dunmarl
