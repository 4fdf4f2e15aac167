/*
 * Moves, turns and scrolls objects from their frame callbacks. PositonPingPong and TextureOffset
 * compute their state from the clock, so uneven frames cause no drift, while Rotate and
 * ConstantStepRotation advance by frame time. RotateTowardsCamera asks CameraHandle for the camera
 * in each late frame.
 */
#include "common/scene/motions.h"

#include "common/scene/camera_handle.h"
#include "common/scene/misc.h"
#include "engine/canvas/widget.h"
#include "engine/core/clock.h"

using Common::Utils::Now;
using engine::vec3;

REGISTER_COMPONENT(Rotate)
REGISTER_COMPONENT(PositonPingPong)
REGISTER_COMPONENT(KeepScale)
REGISTER_COMPONENT(KeepAsLastSibling)
REGISTER_COMPONENT(TextureOffset)
REGISTER_COMPONENT(Anim)

void Rotate::OnFrame() { Owner().Rotate({0, speed * engine::Clock::Delta(), 0}); }

void PositonPingPong::OnFrame() {
  // The phase is 0 at one turning point, 1 at the other, and 2 back at the first.
  auto phase = static_cast<float>(std::fmod(engine::Clock::Time() * pingSpeed, 2));
  // The factor is 1 at phase 0, 0 at phase 0.5 and -1 at phase 1, so the start position is the
  // middle.
  Owner().SetLocalPosition(original_ + offsetFromOrignal * (2 * std::abs(phase - 1) - 1));
}

void TextureOffset::OnFrame() {
  engine::Material* material = nullptr;
  if (auto* renderer = Owner().Get<engine::Renderer>()) material = &renderer->OwnMaterial();
  // If the object has both, the graphic wins over the renderer.
  if (auto* graphic = Owner().Get<engine::Graphic>()) material = &graphic->OwnMaterial();
  if (!material) return;
  auto scrolled = [this](float speed) {
    // Keeping only the fraction preserves float precision as the time grows.
    return static_cast<float>(std::fmod(Now(realtime) * speed, 1));
  };
  material->textureOffset = {scrolled(scrollSpeedX), scrolled(scrollSpeedY)};
}

namespace {
engine::Ref<Anim> firstAnim;
}

Anim* Anim::instance() { return firstAnim; }

void Anim::OnCreated() {
  if (!firstAnim) firstAnim = this;
}

void Anim::OnLateFrame() {
  constexpr float Rate = 8;
  // The idle motion has faded out, so the object is left to other components.
  if (!idle && strength_ == 0) return;
  // Closes the same share of the gap per time at any frame rate; a frame of 0.1 seconds closes
  // about 55 percent.
  strength_ += ((idle ? 1.0f : 0.0f) - strength_) * (1 - std::exp(-Rate * engine::Clock::Delta()));
  // The early return needs exactly 0, which the fading approaches only slowly. This last frame
  // still sets position and angles to 0.
  if (!idle && strength_ < 0.01f) strength_ = 0;
  auto sway = static_cast<float>(std::sin(engine::Clock::Time() * speed));
  Owner().SetLocalPosition(strength_ * (defaultPos - vec3(0, sway * posAmplitude, 0)));
  Owner().SetLocalAngles(strength_ * (defaultRot + vec3(0, 0, sway * rotAmplitude)));
}

namespace Common::Behaviours {

REGISTER_COMPONENT(ConstantStepRotation)
REGISTER_COMPONENT(RotateTowardsCamera)

void ConstantStepRotation::OnFrame() {
  passed_ += realtime ? engine::Clock::UnscaledDelta() : engine::Clock::Delta();
  if (passed_ < stepDuration) return;
  // Drops the excess time, so there is at most one step per frame: with frames of 0.04 seconds, a
  // step of 0.1 comes after 0.12.
  passed_ = 0;
  Owner().Rotate(rotationDirection * stepAngleOffset);
}

void RotateTowardsCamera::OnLateFrame() {
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return;
  // Must be read before LookAt overwrites the angles, as the fixed axes are restored from it.
  vec3 before = Owner().Angles();
  Owner().LookAt(camera->Owner().Position());
  if (!fixRotationX && !fixRotationY && !fixRotationZ) return;
  vec3 now = Owner().Angles();
  Owner().SetAngles({fixRotationX ? before.x : now.x, fixRotationY ? before.y : now.y,
                     fixRotationZ ? before.z : now.z});
}

}  // namespace Common::Behaviours
