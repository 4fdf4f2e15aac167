#include "player/cameras/smooth_follow_2.h"

#include "engine/core/clock.h"

REGISTER_COMPONENT(SmoothFollow2)

using engine::vec3;

namespace {
/// How much of the rest of the way is done in this frame.
float Part(float damping) { return 1 - std::exp(-damping * engine::Clock::Delta()); }
}  // namespace

void SmoothFollow2::OnLateFrame() {
  if (!target) return;
  vec3 place = target->ToWorld({0, height, followBehind ? -distance : distance});
  Owner().SetPosition(glm::mix(Owner().Position(), place, Part(damping)));
  engine::quat look = engine::LookRotation(target->Position() - Owner().Position(), target->Up());
  Owner().SetRotation(smoothRotation ? glm::slerp(Owner().Rotation(), look, Part(rotationDamping))
                                     : look);
}
