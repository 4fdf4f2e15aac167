#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Settings that adapt chunk loading and view distance to slow machines.
class EngineSettingsModule : public ModelModule {
 public:
  /// Whether GetEngineMinTargetFPS overrides the scene's value, and
  /// GlobalSettings::TryToGetDefaultViewDistanceFromModel overwrites the player's view distance.
  bool GetEnableEngineSettings() const { return enableEngineSettings_() == 1; }
  const Setting<int> GetEngineMinTargetFPS{this, "engine.mintargetfps", 23};
  const Setting<int> GetEngineDefaultViewDistance{this, "engine.defaultviewdistance", 90};

 private:
  const Setting<int> enableEngineSettings_{this, "engine.enable", 0};
};

}  // namespace Common::Managers
