#pragma once

#include <functional>

#include "common/scene/singletons.h"
#include "framework/config/settings.h"

/// The key-value settings of the loaded world, such as placed objects, pets and blueprints. They
/// are read when a world is loaded and stored at every save. Between saves they are kept as unsaved
/// changes, like the land (voxel/store/chunk_data_files.h).
///
///   WorldPlayerPrefs::get().SetFloat("hunger", 0.5f);     // whole records: world_record.h
class WorldPlayerPrefs : public Common::Model::Settings,
                         public Common::Managers::Singleton<WorldPlayerPrefs> {
 public:
  void Load();
  // Save stores the settings for good, and KeepChanges as unsaved changes that survive a killed
  // game. Both do nothing while no world is loaded.
  void Save();
  void KeepChanges();
  void ClearAll();
  /// Calls `change` on the stored settings of every world, and stores those for which it returns
  /// true. The loaded world's settings in memory aren't affected.
  static void ChangeStored(const std::function<bool(Settings&)>& change);
  /// Changes whenever another world's records are loaded, so that caches can tell.
  int Generation() const { return generation_; }

 private:
  int generation_ = 0;
  int kept_ = 0;  // the value of Changes() when the world's settings were last stored
};
