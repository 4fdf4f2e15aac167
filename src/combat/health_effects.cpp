/*
 * Ties visuals to the events of Health: one component keeps at most one damage effect on its
 * object, the other turns hit points into animator triggers.
 */
#include "combat/health_effects.h"

#include <cmath>

REGISTER_COMPONENT(HealthEffects)
REGISTER_COMPONENT(AnimationHPController)

void HealthEffects::OnCreated() {
  auto* health = Owner().Get<Health>();
  if (!health) return;
  health->onHitAction.Add(*this, [this](engine::vec3) { OnHit(); });
  health->onHpChangeAction.Add(*this, [this] {
    if (currentEffect_ && HealthFraction() >= endsAbove_)
      engine::Destroy(std::exchange(currentEffect_, {}));
  });
}

float HealthEffects::HealthFraction() const {
  const auto& health = *Owner().Get<Health>();
  return health.hp() / health.maxHp;
}

void HealthEffects::OnHit() {
  if (!Enabled() || currentEffect_) return;
  // The order of the list matters, and a shown effect isn't replaced by a later one. With 0.25
  // before 0.5, a hit that leaves 0.4 skips the first and shows the second.
  for (const auto& [effect, percentage] : effects) {
    if (!effect || percentage <= HealthFraction()) continue;
    currentEffect_ = engine::Instantiate(*effect, &Owner());
    currentEffect_->SetLocalPosition(engine::vec3(0));
    endsAbove_ = percentage;
    return;
  }
}

void AnimationHPController::OnStart() {
  if (healtController) healtController->onHpChangeAction.Add(*this, [this] { UpdateAnimator(); });
}

void AnimationHPController::UpdateAnimator() {
  if (!animator || parameters.empty()) return;
  const int steps = int(parameters.size());
  const float left = healtController->hp() * float(steps) / healtController->maxHp;
  // With 4 triggers and 6 of 10 hit points, left is 2.4, which rounds up to 3 and gives step 1. At
  // 0 hit points the step would be 4, so it is clamped to 3.
  const int step = std::clamp(steps - int(std::ceil(left)), 0, steps - 1);
  animator->SetTrigger(parameters[step]);
}
