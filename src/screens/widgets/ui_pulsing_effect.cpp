/*
 * Runs the pulse as a coroutine that scales the target by factors of the size it had in OnCreated.
 * StartEffect stops a running pulse before it starts a new one, so two never scale the target at
 * once.
 */
#include "screens/widgets/ui_pulsing_effect.h"

#include "engine/core/clock.h"

REGISTER_COMPONENT(UIPulsingEffect)

using engine::Routine, engine::RealSeconds;

void UIPulsingEffect::OnCreated() {
  if (!target) target = Owner().GetOrAdd<engine::Area>();
  startScale_ = target->Owner().LocalScale();
}

void UIPulsingEffect::OnEnabled() {
  if (startOnEnable) StartEffect();
}

void UIPulsingEffect::StartEffect() {
  StopEffect();
  if (Owner().Active()) StartRoutine(Pulse());
}

void UIPulsingEffect::StopEffect() {
  StopRoutines();
  // Undoes a pulse that was cut off halfway.
  if (target) target->Owner().SetLocalScale(startScale_);
}

Routine UIPulsingEffect::Pulse() {
  co_await RealSeconds(startTime);
  // With the default sizes, the factor goes from 1 to 1.2, to 0.8 and back to 1. Without
  // `defaultPauseSize`, the next pulse grows from 0.8.
  for (float size = 1;;) {
    co_await Animate(size, bulkScale, bulkCurve, bulkDuration);
    co_await RealSeconds(betweenPause);
    co_await Animate(bulkScale, compressingScale, compressingCurve, compressingDuration);
    size = compressingScale;
    if (defaultPauseSize) {
      co_await Animate(size, 1, engine::Curve::Ease(0, 0, 1, 1), defaultTime);
      size = 1;
    }
    co_await RealSeconds(pauseTime);
  }
}

Routine UIPulsingEffect::Animate(float from, float to, engine::Curve curve, float duration) {
  for (float passed = 0; target; passed += engine::Clock::UnscaledDelta()) {
    bool last = passed >= duration;
    // The last step lands exactly on `to`, and a duration of 0 never reaches the division.
    float progress = last ? 1 : curve.At(passed / duration);
    target->Owner().SetLocalScale(startScale_ * (from + (to - from) * progress));
    if (last) break;
    co_await engine::NextFrame();
  }
}
