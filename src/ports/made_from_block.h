#pragma once

#include <cstdint>

namespace Dunmarl {

/// Role of a vehicle's component.
struct MadeFromBlock {
  virtual ~MadeFromBlock() = default;
  virtual void InitAfterSpawnByPlayer(std::uint16_t block) = 0;
};

}  // namespace Dunmarl
