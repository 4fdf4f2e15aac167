#include "player/cameras/smooth_follow_2.h"

#include "engine/core/clock.h"

REGISTER_COMPONENT(SmoothFollow2)

using engine::vec3, engine::Clamp01;

void SmoothFollow2::OnPhysicsStep() {
  if (!target) return;
  float step = engine::Clock::Delta();
  vec3 place = target->ToWorld({0, height, followBehind ? -distance : distance});
  Owner().SetPosition(glm::mix(Owner().Position(), place, Clamp01(step * damping)));
  engine::quat look = engine::LookRotation(target->Position() - Owner().Position(), target->Up());
  Owner().SetRotation(smoothRotation
                          ? glm::slerp(Owner().Rotation(), look, Clamp01(step * rotationDamping))
                          : look);
}
