// The landscape as it was before anybody dug or built there.
#pragma once

#include <map>
#include <memory>

#include "voxel/core/chunk_cells.h"

class NaturalLand {
 public:
  /// 0 where it had nothing.
  std::uint16_t At(Dunmarl::Index place);
  /// It made the block that is there now, as a part of its ground: stone, sand, a road. What stands
  /// on the ground, such as the houses of a village, is none.
  bool IsGround(Dunmarl::Index place, std::uint16_t block);

 private:
  std::map<Dunmarl::Index, std::unique_ptr<Dunmarl::ChunkCells>> chunks_;  // that were asked for
};
