#include "worlds/storage/world_player_prefs.h"

#include "common/core/stored_record.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/files_loader.h"

namespace {
Common::Utils::StoredRecord<WorldPlayerPrefs::SerializableSettings> In(const std::string& folder) {
  return Common::Utils::StoredRecord<WorldPlayerPrefs::SerializableSettings>(
      FilesLoader::SettingsKey(folder));
}
}  // namespace

void WorldPlayerPrefs::ClearAll() {
  ++generation_;
  Settings::ClearAll();
}

void WorldPlayerPrefs::Load() {
  ClearAll();
  AppendSettingsFrom(FromSerializableSettings(*In(Dunmarl::Engine::WorldPath)));
}

bool WorldPlayerPrefs::Save() const {
  const std::string& folder = Dunmarl::ChunkDataFiles::WorldFolder;
  if (folder.empty()) return true;
  In(folder).Save(ToSerializableSettings());
  engine::Log::Info("Saved WorldPlayerPrefs to local files: ", folder);
  return engine::Store::Flush();
}
