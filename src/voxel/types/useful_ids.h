// The ids of the blocks that code refers to by their role, such as water.
#pragma once

#include <cstdint>

#include "engine/core/describe.h"

namespace Dunmarl {

struct OtherIDsConfig {
  std::uint16_t waterBlockID = 12;
  std::uint16_t dirtBlockID = 1;
  std::uint16_t stoneBlockID = 5;
  std::uint16_t grassBlockID = 2;
  std::uint16_t beachBlockID = 101;
  std::uint16_t snowBlockID = 41;
  std::uint16_t roadBlockID = 771;
  std::uint16_t roadLineBlockID = 772;
  std::uint16_t blueprintID = 1118;
  std::uint16_t iceBlockID = 1555;
  DESCRIBE(OtherIDsConfig, void, waterBlockID, dirtBlockID, stoneBlockID, grassBlockID,
           beachBlockID, snowBlockID, roadBlockID, roadLineBlockID, blueprintID, iceBlockID)
};

}  // namespace Dunmarl
