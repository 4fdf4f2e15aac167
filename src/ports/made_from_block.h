#pragma once

#include <cstdint>

namespace Dunmarl {

/// The interface of components whose object is spawned by placing a block, as vehicles are.
struct MadeFromBlock {
  virtual ~MadeFromBlock() = default;
  /// Called right after the spawn, with the id of that block.
  virtual void InitAfterSpawnByPlayer(std::uint16_t block) = 0;
};

}  // namespace Dunmarl
