/*
 * Keeps up to two records of settings for each world: the saved one and a recent one with unsaved
 * changes. Load prefers the recent record, KeepChanges writes it, and Save writes the saved record
 * and deletes the recent one.
 */
#include "worlds/storage/world_player_prefs.h"

#include "common/core/stored_record.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/files_loader.h"

using Dunmarl::ChunkDataFiles;
namespace Store = engine::Store;

namespace {
std::string SavedKey(const std::string& folder) { return FilesLoader::SettingsKey(folder); }
std::string RecentKey(const std::string& folder) {
  return ChunkDataFiles::UnsavedKey(folder, "worldprefs");
}
Common::Utils::StoredRecord<WorldPlayerPrefs::SerializableSettings> RecordAt(std::string key) {
  return Common::Utils::StoredRecord<WorldPlayerPrefs::SerializableSettings>(std::move(key));
}
}  // namespace

void WorldPlayerPrefs::ChangeStored(const std::function<bool(Settings&)>& change) {
  for (const std::string& key : Store::Keys("")) {
    // With an empty folder the key functions return just the ending that the keys of all worlds
    // share.
    if (!key.ends_with(SavedKey("")) && !key.ends_with(RecentKey(""))) continue;
    auto record = RecordAt(key);
    Settings settings = FromSerializableSettings(*record);
    if (change(settings)) record.Save(settings.ToSerializableSettings());
  }
}

void WorldPlayerPrefs::ClearAll() {
  // Caches compare this number, so it must grow whenever the settings are replaced.
  ++generation_;
  Settings::ClearAll();
}

void WorldPlayerPrefs::Load() {
  ClearAll();
  const std::string& folder = Dunmarl::Engine::WorldPath;
  const bool wasKilled = Store::Has(RecentKey(folder));
  AppendSettingsFrom(
      FromSerializableSettings(*RecordAt(wasKilled ? RecentKey(folder) : SavedKey(folder))));
  // Taken after the settings are filled in, so that loading them doesn't count as a change.
  kept_ = Changes();
}

void WorldPlayerPrefs::Save() {
  const std::string& folder = ChunkDataFiles::WorldFolder;
  if (folder.empty()) return;
  RecordAt(SavedKey(folder)).Save(ToSerializableSettings());
  // If the recent record stayed, the next Load would prefer it to the one just saved.
  Store::Delete(RecentKey(folder));
  Store::WriteSoon();
  kept_ = Changes();
}

void WorldPlayerPrefs::KeepChanges() {
  const std::string& folder = ChunkDataFiles::WorldFolder;
  // With `kept_` at 7 and Changes() at 9, the exchange returns 7 and the record is written; a
  // second call compares 9 with 9 and returns.
  if (folder.empty() || std::exchange(kept_, Changes()) == Changes()) return;
  RecordAt(RecentKey(folder)).Save(ToSerializableSettings());
}
