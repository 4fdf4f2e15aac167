#include "vehicles/air/heli_controller.h"

REGISTER_COMPONENT(HeliController)

using engine::vec3;

void HeliController::Fly(const Steering& wish) {
  constexpr float Gravity = 9.81f, Ceiling = 150, Grip = 3;
  constexpr float Standing = 1.35f;  // the skids are so far below
  constexpr float Backwards = 0.5f;
  const Steering hands = ByHisLook(wish);
  const bool down = hands.descend || !isInUse();
  const bool stands = Height() < Standing && !ground_.onWater;
  float climb = hands.ascend ? climbSpeed : down ? -climbSpeed : 0;
  if (Owner().Position().y > Ceiling) climb = std::min(climb, 0.0f);
  // The ground comes softly; water carries it.
  const float above = Height() - (ground_.onWater ? Standing + 0.4f : Standing);
  if (climb < 0) climb = std::max(climb, -0.6f - std::max(above, 0.0f));
  if (ground_.onWater && above < 0) climb = std::max(climb, -above * 2);
  if (stands && !hands.ascend) climb = hands.y > 0 ? climbSpeed / 3 : -0.5f;

  const float ahead = hands.y * forwardSpeed * (hands.y < 0 ? Backwards : 1);
  const vec3 wished = (stands ? vec3(0) : Owner().Forward() * ahead) + engine::Up * climb;
  const vec3 missing = wished - body().Velocity();
  body().AddForce(vec3(missing.x * accelarate, missing.y * Grip + Gravity, missing.z * accelarate),
                  engine::ForceMode::Acceleration);
  Turn(0, stands ? 0 : hands.x * turnSpeed);
  const float part = GetForwardVelocity() / forwardSpeed;
  Lean(stands ? 0 : maxPitchAngle * (hands.y + part) / 2,
       stands ? 0 : -maxRollAngle * hands.x * (0.4f + 0.6f * std::abs(part)));
}
