// Stores the chunks that the player changed, and finds them again.
//
// A chunk that goes leaves its text in memory. Saving the world writes the texts of all changed
// chunks into their regions, and those into the world's folder: all at once, so that a game that is
// killed meanwhile finds the world of the last save.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/routine.h"
#include "voxel/core/index.h"
#include "voxel/store/region.h"

namespace Dunmarl {

class Chunk;
class ChunkCells;

class ChunkDataFiles {
 public:
  /// The world that the loaded chunks belong to. It stays so while another one is chosen.
  static inline std::string WorldFolder;
  /// A save is spread over these frames. No chunk goes away meanwhile.
  static inline bool SavingChunks = false;

  /// Begins with a world, and forgets what was not saved.
  static void Open(std::string worldFolder);

  /// Reads the cells of the stored world, or else lets the landscape make them.
  static void FillCells(ChunkCells& cells);
  /// The chunk's text; empty if it was never stored.
  static std::string_view GetChunkData(Index chunk);
  /// Keeps the chunk's text for the next save, if it changed. Tells whether it did.
  static bool SaveData(const Chunk& chunk);

  /// Saves over some frames. Without a trace if it is stopped, or overtaken by the other one.
  static engine::Routine SaveAllChunks();
  /// Saves before it returns.
  static void SaveAllChunksInstant();

 private:
  static Region& GetRegionData(Index region);
  static std::set<Index> ChangedRegions();
  static std::string TextOfChanged(Index region);
  static bool Store(std::map<std::string, std::string> regions);

  static inline std::unordered_map<Index, std::string> TempChunkData;  // not saved yet
  static inline std::unordered_map<Index, Region> LoadedRegions;       // since the last save
  static inline int instantSaves = 0;
};

}  // namespace Dunmarl
