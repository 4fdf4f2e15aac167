#pragma once

#include "common/scene/lens.h"

/// On a camera: the kick of a shot widens its field of view for a moment.
class CameraFovAnimation : public engine::Component {
 public:
  DESCRIBE(CameraFovAnimation, engine::Component)

  /// Degrees, and game seconds until they are gone again.
  void StartAnimation(float recoil, float duration = 0.25f);

  void OnFrame() override;
  void OnDisabled() override { kick_.End(); }

 private:
  float strength_ = 0, duration_ = 0, time_ = 0;
  Lens::Change kick_;
};
