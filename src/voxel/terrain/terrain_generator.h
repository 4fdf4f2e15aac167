// Makes the landscape of chunks that were never stored.
#pragma once

#include <map>
#include <vector>

#include "engine/core/object.h"
#include "voxel/core/chunk_cells.h"
#include "voxel/types/useful_ids.h"
#include "voxel/types/voxel.h"

namespace Dunmarl {

/// Base of all landscapes: a component on the engine's object. This one leaves the air empty.
///
///   class FlatGenerator : public TerrainGenerator {
///    public:
///     DESCRIBE(FlatGenerator, TerrainGenerator)
///     void GenerateVoxelData(int seed, ChunkCells& chunk) override { ... }
///   };
class TerrainGenerator : public engine::Component {
 public:
  /// Cells below this height of the world are sea.
  int waterHeight = 12;
  DESCRIBE(TerrainGenerator, engine::Component, waterHeight)

  /// Fills a fresh chunk.
  void Generate(ChunkCells& chunk, bool testWorld);

  /// The chunk's cells are 0. Its neighbours may be there or not, in any order, so all that chunks
  /// must agree on comes from the seed and the place in the world (`chunk.InWorld`).
  virtual void GenerateVoxelData(int seed, ChunkCells& chunk);
  /// The land itself has that block there: earth, rock, ice or a street. What grows on it, houses,
  /// and what somebody put on top of it are no ground.
  virtual bool IsGround(int seed, Index place, std::uint16_t block);
  /// A world that shows every block there is.
  virtual void GenerateTestWorldVoxelData(int seed, ChunkCells& chunk);
  /// All blocks for players, as lists show them.
  static std::map<Voxel::Category, std::vector<Voxel*>> GetVoxelsByPriorityAndCategory();

  /// Published as Engine::usefulIDs when the engine starts.
  virtual OtherIDsConfig OtherIDs() const { return {}; }
};

}  // namespace Dunmarl
