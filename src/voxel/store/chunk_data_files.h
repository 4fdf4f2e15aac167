// Stores the chunks that the player changed, and finds them again.
//
// Whenever the store writes, each changed chunk is stored under an "unsaved" key of its own, so a
// killed game loses no more of the land than of the inventory. Saving the world merges these texts
// into their regions, on a background thread. Leaving a world unsaved deletes them instead, so the
// land reverts to its last save. Only crafted blocks keep their changes: the inventory doesn't
// revert, so they would otherwise be duplicated or lost.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "engine/core/routine.h"
#include "voxel/core/index.h"
#include "voxel/store/region.h"

namespace Dunmarl {

class Chunk;
class ChunkCells;

class ChunkDataFiles {
 public:
  /// The folder of the loaded world; empty if none is loaded. Choosing another world doesn't change
  /// it until that one is loaded.
  static inline std::string WorldFolder;
  /// Changes whenever a world is opened or closed, so that caches can tell.
  static inline int Generation = 0;
  /// True while SaveAllChunks is running.
  static inline bool SavingChunks = false;

  /// Makes `worldFolder` the loaded world's folder (empty for none), and drops the cached regions.
  /// Unsaved chunks that a killed game left behind are kept and will be loaded.
  static void Open(std::string worldFolder);
  /// Returns the store key for a world's unsaved data called `name`. ForgetUnsaved deletes all such
  /// keys.
  static std::string UnsavedKey(const std::string& worldFolder, std::string_view name);
  /// Takes back the loaded world's changes since its last save, except in cells that hold a crafted
  /// block now or held one then. Its chunks must be loaded again afterwards.
  static void ForgetUnsaved();

  /// Fills a chunk's cells from the stored world, or with the terrain generator if it was never
  /// stored.
  static void FillCells(ChunkCells& cells);
  /// Returns the chunk's stored text (chunk_text.h); empty if it was never stored.
  static std::string GetChunkData(Index chunk);
  /// If the chunk changed, writes it to the store as unsaved data (see UnsavedKey).
  static void SaveData(const Chunk& chunk);
  /// Writes every changed loaded chunk to the store as unsaved data (see UnsavedKey), so that the
  /// changes survive if the game is killed.
  static void KeepChanges();

  /// Saves the world's changed chunks over several frames. It writes no regions if it is stopped,
  /// or if SaveAllChunksInstant runs meanwhile.
  static engine::Routine SaveAllChunks();
  /// Saves the world's changed chunks to the store in this call.
  static void SaveAllChunksInstant();

 private:
  struct Save;
  using RegionPtr = std::shared_ptr<const Region>;
  static RegionPtr GetRegionData(Index region);
  static Save BeginSave();
  static void EndSave(Save& save);
  /// Returns the text of the saved chunk with the changes to crafted blocks from `changed`, the
  /// text of the same chunk now. None if there are no such changes.
  static std::optional<std::string> KeepCraftedBlocks(Index chunk, const std::string& changed);

  static inline std::unordered_map<Index, RegionPtr> LoadedRegions;
  static inline int saves = 0;
};

}  // namespace Dunmarl
