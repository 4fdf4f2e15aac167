// What is stored of each world: its seed, its regions of chunks, its settings and its other files.
#pragma once

#include <string_view>

#include "ports/world_folders.h"

/// Finds everything by the world's folder: the seed is the store's entry
/// "/player/Worlds/<id>/seed.txt".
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

  /// Puts a file of a world that comes from elsewhere to where it is looked for: "seed",
  /// "0,0,-1,.region" and "worldprefs", with or without ".txt", or any other file of the folder.
  /// Regions may come in Base64 or as they are.
  static void AddFile(const std::string& folder, std::string_view name, std::string bytes);
  /// Deletes all that any part of the game stored of a world: whatever lies in its folder, and each
  /// entry whose key ends in "." and the world's id.
  static void DeleteWorld(const std::string& folder, const std::string& id);
};
