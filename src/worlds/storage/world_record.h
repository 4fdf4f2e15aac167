#pragma once

#include "common/core/stored_record.h"
#include "worlds/storage/world_player_prefs.h"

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

/// A record that each world has for itself. It is always that of the loaded world, and is stored
/// whenever that is saved; a world that is left unsaved finds its last one.
///
///   WorldRecord<std::vector<Blueprint>> placed{"blueprints.data"};
template <class T>
using WorldRecord = Common::Utils::StoredRecord<T, LoadedWorld>;
