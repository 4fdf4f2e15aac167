#pragma once

#include "common/scene/singletons.h"
#include "framework/config/settings.h"

/// What features remember of the world that the player is in: placed objects, pets, blueprints.
/// Filled when a world is loaded, and stored with it at every save.
///
///   WorldPlayerPrefs::get().SetFloat("hunger", 0.5f);     // whole records: world_record.h
class WorldPlayerPrefs : public Common::Model::Settings,
                         public Common::Managers::Singleton<WorldPlayerPrefs> {
 public:
  void Load();
  /// False if the disk refuses. Does nothing while no world is loaded.
  bool Save() const;
  void ClearAll();
  /// Another number once another world's are here.
  int Generation() const { return generation_; }

 private:
  int generation_ = 0;
};
