#pragma once

#include "common/scene/singletons.h"
#include "framework/config/settings.h"

/// What features remember of the world that the player is in: placed objects, pets, blueprints.
/// Filled when a world is loaded, and stored with it at every save.
///
///   WorldPlayerPrefs::get().SetString("pets", text);
class WorldPlayerPrefs : public Common::Model::Settings,
                         public Common::Managers::Singleton<WorldPlayerPrefs> {
 public:
  void Load();
  /// Does nothing while no world is loaded.
  void Save() const;
};
