#pragma once

#include "interactive/interactive_object.h"

/// Starts a cut-scene about itself when the player uses it.
class CutScenePlayerBase : public InteractiveObject {
 public:
  int sceneNumber = 0;
  DESCRIBE(CutScenePlayerBase, InteractiveObject, sceneNumber)

  void OnUse() override;
};
