#pragma once

#include "common/scene/lens.h"

/// Widens a camera's field of view for a moment, as the recoil of a shot. It goes on the camera's
/// object.
class CameraFovAnimation : public engine::Component {
 public:
  DESCRIBE(CameraFovAnimation, engine::Component)

  /// Widens the field of view by `recoil` degrees at once, and eases it back over `duration` game
  /// seconds.
  void StartAnimation(float recoil, float duration = 0.25f);

  void OnFrame() override;
  void OnDisabled() override { kick_.End(); }

 private:
  float strength_ = 0, duration_ = 0, time_ = 0;
  Lens::Change kick_;
};
