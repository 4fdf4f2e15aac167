#include "worlds/storage/world_player_prefs.h"

#include "common/core/stored_record.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/files_loader.h"

using Common::Utils::ReadStored, Common::Utils::JSONHelper::ToJSON;

void WorldPlayerPrefs::Load() {
  ClearAll();
  auto stored =
      ReadStored<SerializableSettings>(FilesLoader::SettingsKey(Dunmarl::Engine::WorldPath));
  if (!stored) return;
  AppendSettingsFrom(FromSerializableSettings(std::move(*stored)));
  engine::Log::Info("Loaded WorldPlayerPrefs from file.");
}

void WorldPlayerPrefs::Save() const {
  const std::string& folder = Dunmarl::ChunkDataFiles::WorldFolder;
  if (folder.empty()) return;
  engine::Store::Set(FilesLoader::SettingsKey(folder), ToJSON(ToSerializableSettings()));
  engine::Store::Flush();
  engine::Log::Info("Saved WorldPlayerPrefs to local files: ", folder);
}
