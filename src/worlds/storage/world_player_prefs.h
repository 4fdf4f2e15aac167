#pragma once

#include <functional>

#include "common/scene/singletons.h"
#include "framework/config/settings.h"

/// What features remember of the world that the player is in: placed objects, pets, blueprints.
/// Filled when a world is loaded, and stored with it at every save. Changes are kept between saves,
/// too, as those of the land are (voxel/store/chunk_data_files.h).
///
///   WorldPlayerPrefs::get().SetFloat("hunger", 0.5f);     // whole records: world_record.h
class WorldPlayerPrefs : public Common::Model::Settings,
                         public Common::Managers::Singleton<WorldPlayerPrefs> {
 public:
  void Load();
  // Both do nothing while no world is loaded.
  void Save();
  void KeepChanges();
  void ClearAll();
  /// Changes what is stored of all worlds, the loaded one as it was stored last. `change` says
  /// whether it did.
  static void ChangeStored(const std::function<bool(Settings&)>& change);
  /// Another number once another world's are here.
  int Generation() const { return generation_; }

 private:
  int generation_ = 0;
  int kept_ = 0;  // which Changes the store has
};
