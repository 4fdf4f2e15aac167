/*
 * Turns its object by random angles, whose limit shrinks evenly to zero.
 */
#include "combat/weapons/hit_shake_effect.h"

#include "engine/core/clock.h"

REGISTER_COMPONENT(HitShakeEffect)

void HitShakeEffect::OnFrame() {
  using engine::Random::Range;
  if (left_ <= 0) return;
  // Stopping at exactly 0 makes the last frame restore the unrotated pose.
  left_ = std::max(left_ - engine::Clock::UnscaledDelta(), 0.0f);
  const float maxAngle = strength * left_ / shakeDuration;
  Owner().SetLocalAngles(
      {Range(-maxAngle, maxAngle), Range(-maxAngle, maxAngle), Range(-maxAngle, maxAngle)});
}
