#pragma once

#include <map>
#include <optional>
#include <string>

#include "common/core/port.h"

namespace Dunmarl {

/// Lets the voxel engine read and write the files of a world. `path` is the world's folder.
struct WorldFolders : Common::Port<WorldFolders> {
  virtual ~WorldFolders() = default;

  /// Returns the folder of the current world. May throw if there is no current world.
  virtual std::string GetCurrentPath() { return {}; }
  /// Returns the key of the current world's landscape (see landscape.h), or "" for the scene's
  /// default.
  virtual std::string GetCurrentLandscape() { return {}; }
  virtual void CreateFolder(const std::string& /*path*/) {}
  /// Reads the settings that belong to the current world alone.
  virtual void LoadWorldSettings() {}
  /// Called before each save. A world that came with the game is read-only, so this copies it into
  /// a folder of its own and calls Engine::UpdateWorldPath.
  virtual void CheckSavingPath() {}

  virtual std::optional<int> LoadSeed(const std::string& /*path*/) { return {}; }
  virtual void SaveSeed(const std::string& /*path*/, int /*seed*/) {}

  /// Returns the text that CityManager saved for the world, or nothing if it has saved none yet.
  virtual std::optional<std::string> LoadCities(const std::string& /*path*/) { return {}; }
  virtual void SaveCities(const std::string& /*path*/, const std::string& /*cities*/) {}

  /// Returns the saved text of a region (see region.h), which has a name such as "0,0,-1", or
  /// nothing if it was never saved.
  virtual std::optional<std::string> LoadRegion(const std::string& /*path*/,
                                                const std::string& /*region*/) {
    return {};
  }
  /// Writes the regions' texts, given by their names, to the store.
  virtual void SaveRegions(const std::string& /*path*/,
                           std::map<std::string, std::string> /*regions*/) {}
};

}  // namespace Dunmarl
