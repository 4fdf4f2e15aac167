/*
 * Holds one lens change and replaces it each frame with a smaller one, until the duration is over
 * and it ends.
 */
#include "player/cameras/camera_fov_animation.h"

#include "common/core/easing.h"
#include "engine/core/clock.h"

REGISTER_COMPONENT(CameraFovAnimation)

void CameraFovAnimation::StartAnimation(float recoil, float duration) {
  strength_ = recoil;
  duration_ = duration;
  time_ = 0;
  kick_.Widen(*Owner().Get<engine::Camera>(), recoil);
}

void CameraFovAnimation::OnFrame() {
  if (!kick_) return;
  time_ += engine::Clock::Delta();
  // Ending here first also keeps a duration of 0 from reaching the division below.
  if (time_ >= duration_) return kick_.End();
  using namespace Common::Utils;
  kick_.Widen(*Owner().Get<engine::Camera>(),
              Easing::Ease(EaseType::OutSine, strength_, 0, time_ / duration_));
}
