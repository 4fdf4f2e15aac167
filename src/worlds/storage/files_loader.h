// Stores the data of each world: its seed, its regions of chunks, its settings and its other files.
#pragma once

#include <string_view>

#include "ports/world_folders.h"

/// Reads and writes a world's data in the store, under keys that begin with the world's folder. The
/// seed's key, for example, is "/player/Worlds/<id>/seed.txt".
class FilesLoader : public Dunmarl::WorldFolders {
 public:
  void CreateFolder(const std::string& folder) override;
  std::optional<int> LoadSeed(const std::string& folder) override;
  void SaveSeed(const std::string& folder, int seed) override;
  std::optional<std::string> LoadRegion(const std::string& folder,
                                        const std::string& region) override;
  void SaveRegions(const std::string& folder, std::map<std::string, std::string> regions) override;
  std::optional<std::string> LoadCities(const std::string& folder) override;
  void SaveCities(const std::string& folder, const std::string& cities) override;

  /// The store's key of the world's settings (world_player_prefs.h).
  static std::string SettingsKey(const std::string& folder) { return folder + "/worldprefs.txt"; }

  /// Imports one file of a shipped or downloaded world. "seed", "worldprefs" and regions such as
  /// "0,0,-1,.region", with or without ".txt", become entries of the store; any other file is
  /// written into the folder. A region may be plain or in Base64.
  static void AddFile(const std::string& folder, std::string_view name, std::string bytes);
  /// Deletes a world's folder with all its entries in the store, its one-time spawn flags, and each
  /// entry whose key ends in ".<id>" or ".<id>_max".
  static void DeleteWorld(const std::string& folder, const std::string& id);
};
