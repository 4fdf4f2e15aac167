/*
 * Eases the object towards a point in the target's space, then turns it to the target.
 */
#include "player/cameras/smooth_follow_2.h"

#include "engine/core/clock.h"

REGISTER_COMPONENT(SmoothFollow2)

using engine::vec3;

namespace {
/// Returns the fraction of the remaining distance or rotation that this frame covers.
float EasedFraction(float damping) { return 1 - std::exp(-damping * engine::Clock::Delta()); }
}  // namespace

void SmoothFollow2::OnLateFrame() {
  if (!target) return;
  vec3 position = target->ToWorld({0, height, followBehind ? -distance : distance});
  // At a rate of 5, a frame of 0.02 seconds covers about a tenth of the gap.
  Owner().SetPosition(glm::mix(Owner().Position(), position, EasedFraction(damping)));
  // Measured from the position just set, so the view fits this frame's movement.
  engine::quat look = engine::LookRotation(target->Position() - Owner().Position(), target->Up());
  Owner().SetRotation(
      smoothRotation ? glm::slerp(Owner().Rotation(), look, EasedFraction(rotationDamping)) : look);
}
