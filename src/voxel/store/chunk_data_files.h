// Stores the chunks that the player changed, and finds them again.
//
// A changed chunk puts its text into the store whenever that is written, under a key of its own: a
// game that is killed loses no more of the land than of the player's bag. Saving the world brings
// these texts into their regions, which takes longer and is done beside the frames. Until then they
// can be forgotten: a world that is left unsaved is found as it was last saved.
#pragma once

#include <memory>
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
  /// The world that the loaded chunks belong to. It stays so while another one is chosen.
  static inline std::string WorldFolder;
  /// Changes whenever a world is opened or closed, so that caches can tell.
  static inline int Generation = 0;
  /// A save is spread over these frames.
  static inline bool SavingChunks = false;

  /// Begins with a world, as it was left or as the game was killed in it.
  static void Open(std::string worldFolder);
  /// The store's key of what belongs to a world and was not saved with it yet.
  static std::string UnsavedKey(const std::string& worldFolder, std::string_view name);
  /// Takes the world back to its last save; its chunks are loaded anew.
  static void ForgetUnsaved();

  /// Reads the cells of the stored world, or else lets the landscape make them.
  static void FillCells(ChunkCells& cells);
  /// The chunk's text; empty if it was never stored.
  static std::string GetChunkData(Index chunk);
  /// Puts the chunk's text into the store, if it changed.
  static void SaveData(const Chunk& chunk);
  /// Does so for all that are loaded.
  static void KeepChanges();

  /// Saves over some frames. Without a trace if it is stopped, or overtaken by the other one.
  static engine::Routine SaveAllChunks();
  /// Saves before it returns.
  static void SaveAllChunksInstant();

 private:
  struct Save;
  using RegionPtr = std::shared_ptr<const Region>;
  static RegionPtr GetRegionData(Index region);
  static Save BeginSave();
  static void EndSave(Save& save);

  static inline std::unordered_map<Index, RegionPtr> LoadedRegions;
  static inline int saves = 0;
};

}  // namespace Dunmarl
