#pragma once

#include <map>
#include <optional>
#include <string>

#include "common/core/port.h"

namespace Dunmarl {

/// The folders that worlds are stored in. Each is named by its path.
struct WorldFolders : Common::Port<WorldFolders> {
  virtual ~WorldFolders() = default;

  /// Of the world that is played. May throw when there is none.
  virtual std::string GetCurrentPath() { return {}; }
  /// The key of its landscape (see landscape.h); empty for the scene's own.
  virtual std::string GetCurrentLandscape() { return {}; }
  virtual void CreateFolder(const std::string& /*path*/) {}
  /// Reads the settings that belong to the current world alone.
  virtual void LoadWorldSettings() {}
  /// Comes before each save. A world that came with the game can't be written: it is copied into a
  /// folder of its own, and Engine::UpdateWorldPath called.
  virtual void CheckSavingPath() {}

  virtual std::optional<int> LoadSeed(const std::string& /*path*/) { return {}; }
  virtual void SaveSeed(const std::string& /*path*/, int /*seed*/) {}

  /// The text that a CityManager made for the world. None if there is none yet.
  virtual std::optional<std::string> LoadCities(const std::string& /*path*/) { return {}; }
  virtual void SaveCities(const std::string& /*path*/, const std::string& /*cities*/) {}

  /// The text of a region (see region.h), named such as "0,0,-1". None if it was never stored.
  virtual std::optional<std::string> LoadRegion(const std::string& /*path*/,
                                                const std::string& /*region*/) {
    return {};
  }
  /// Hands all of them to the store.
  virtual void SaveRegions(const std::string& /*path*/,
                           std::map<std::string, std::string> /*regions*/) {}
};

}  // namespace Dunmarl
