#include "player/cameras/camera_fov_animation.h"

#include "common/core/easing.h"
#include "engine/core/clock.h"

REGISTER_COMPONENT(CameraFovAnimation)

void CameraFovAnimation::StartAnimation(float recoil, float duration) {
  auto& camera = *Owner().Get<engine::Camera>();
  if (!std::exchange(animating_, true)) fov_ = camera.fieldOfView;
  strength_ = recoil;
  duration_ = duration;
  time_ = 0;
  camera.fieldOfView = fov_ + strength_;
}

void CameraFovAnimation::OnFrame() {
  if (!animating_) return;
  time_ += engine::Clock::Delta();
  animating_ = time_ < duration_;
  using namespace Common::Utils;
  Owner().Get<engine::Camera>()->fieldOfView =
      animating_ ? Easing::Ease(EaseType::OutSine, fov_ + strength_, fov_, time_ / duration_)
                 : fov_;
}

void CameraFovAnimation::OnDisabled() {
  if (std::exchange(animating_, false)) Owner().Get<engine::Camera>()->fieldOfView = fov_;
}
