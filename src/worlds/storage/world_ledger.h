#pragma once

#include "common/core/stored_record.h"
#include "voxel/store/chunk_data_files.h"

/// Stores records under the loaded world's folder. Writes nothing while no world is loaded.
struct LoadedWorldFolder : Common::Utils::GameRecords {
  using Files = Dunmarl::ChunkDataFiles;
  static std::string Read(const std::string& key) {
    return GameRecords::Read(Files::WorldFolder + "/" + key);
  }
  static void Write(const std::string& key, std::string text) {
    if (!Files::WorldFolder.empty())
      GameRecords::Write(Files::WorldFolder + "/" + key, std::move(text));
  }
  static int Generation() { return Files::Generation; }
};

/// A record of what the loaded world has paid to the player, or still owes. Like the inventory, and
/// unlike a WorldRecord, it doesn't revert when the world is left unsaved. It is deleted with the
/// world.
///
///   WorldLedger<std::vector<int>> emptiedHives{"bees.emptied"};
template <class T>
using WorldLedger = Common::Utils::StoredRecord<T, LoadedWorldFolder>;
