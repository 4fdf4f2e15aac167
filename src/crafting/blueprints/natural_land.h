// Regenerates chunks to tell what the terrain was before anybody dug or built there.
#pragma once

#include <map>
#include <memory>

#include "voxel/core/chunk_cells.h"

class NaturalLand {
 public:
  /// Returns the block that the generator puts in this cell; 0 for air.
  std::uint16_t At(Dunmarl::Index position);
  /// Whether `block` at this position is natural ground, such as stone, sand or a road. Buildings
  /// on the ground, such as village houses, are not.
  bool IsGround(Dunmarl::Index position, std::uint16_t block);

 private:
  /// A cache of freshly generated chunks, by chunk index.
  std::map<Dunmarl::Index, std::unique_ptr<Dunmarl::ChunkCells>> chunks_;
};
