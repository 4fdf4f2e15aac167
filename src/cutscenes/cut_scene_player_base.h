#pragma once

#include "interactive/interactive_object.h"

/// A usable object that starts a cut-scene, with itself as the camera's subject.
class CutScenePlayerBase : public InteractiveObject {
 public:
  int sceneNumber = 0;
  DESCRIBE(CutScenePlayerBase, InteractiveObject, sceneNumber)

  void OnUse() override;
};
