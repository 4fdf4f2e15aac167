#pragma once

#include "common/core/stored_record.h"
#include "worlds/storage/world_player_prefs.h"

/// Stores records in the loaded world's WorldPlayerPrefs.
struct LoadedWorld {
  static std::string Read(const std::string& key) {
    return WorldPlayerPrefs::get().GetString(key, "");
  }
  static void Write(const std::string& key, std::string text) {
    WorldPlayerPrefs::get().SetString(key, std::move(text));
  }
  static bool Flush() {
    WorldPlayerPrefs::get().Save();
    return engine::Store::Flush();
  }
  static int Generation() { return WorldPlayerPrefs::get().Generation(); }
};

/// A record that each world has for itself; it always refers to the loaded world. It is stored when
/// the world is saved, and reverts to that state if the world is left unsaved. Use a WorldLedger
/// for data that must not revert.
///
///   WorldRecord<std::vector<Blueprint>> placed{"blueprints.data"};
template <class T>
using WorldRecord = Common::Utils::StoredRecord<T, LoadedWorld>;
