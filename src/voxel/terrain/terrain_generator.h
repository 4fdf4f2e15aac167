// Generates the terrain of chunks that were never stored.
#pragma once

#include <map>
#include <vector>

#include "engine/core/object.h"
#include "voxel/core/chunk_cells.h"
#include "voxel/types/useful_ids.h"
#include "voxel/types/voxel.h"

namespace Dunmarl {

/// The base class of terrain generators: a component on the Engine's object. It generates only air.
///
///   class FlatGenerator : public TerrainGenerator {
///    public:
///     DESCRIBE(FlatGenerator, TerrainGenerator)
///     void GenerateVoxelData(int seed, ChunkCells& chunk) override { ... }
///   };
class TerrainGenerator : public engine::Component {
 public:
  /// The sea level: where the ground is lower, the cells below this world y are water.
  int waterHeight = 12;
  DESCRIBE(TerrainGenerator, engine::Component, waterHeight)

  /// Fills an empty chunk with terrain, or with its part of the test world.
  void Generate(ChunkCells& chunk, bool testWorld);

  /// Writes the terrain into a chunk whose cells are all 0. Chunks are generated in any order, so
  /// whatever neighbours must agree on has to come from the seed and the world position
  /// (`chunk.InWorld`).
  virtual void GenerateVoxelData(int seed, ChunkCells& chunk);
  /// Whether `block` at this position is generated ground: earth, rock, ice or a street. Plants,
  /// houses and blocks placed on top aren't.
  virtual bool IsGround(int seed, Index cell, std::uint16_t block);
  /// Writes the chunk's part of the test world, which shows every block type.
  virtual void GenerateTestWorldVoxelData(int seed, ChunkCells& chunk);
  /// Returns all block types but the empty and editor-only ones, by category and sorted by
  /// priority. The category "craftable" has only craftable blocks, sorted by their recipe's status
  /// and id.
  static std::map<Voxel::Category, std::vector<Voxel*>> GetVoxelsByPriorityAndCategory();

  /// Returns the ids of water, dirt and the like, which become Engine::usefulIDs at the start.
  virtual OtherIDsConfig OtherIDs() const { return {}; }
};

}  // namespace Dunmarl
