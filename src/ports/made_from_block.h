#pragma once

#include <cstdint>

namespace Dunmarl {

/// The interface of components whose object is spawned by placing a block, as vehicles are.
struct MadeFromBlock {
  virtual ~MadeFromBlock() = default;
  /// Tells the component the id of the block that its object came from, right after the spawn.
  virtual void InitAfterSpawnByPlayer(std::uint16_t block) = 0;
};

}  // namespace Dunmarl
