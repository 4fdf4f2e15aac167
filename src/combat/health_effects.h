// How one sees what is left of somebody's hit points.
#pragma once

#include "combat/health.h"
#include "engine/animation/animator.h"
#include "engine/core/template.h"

/// Smoke, or something like it, from the first hit on that leaves less than a share of them, until
/// there are more again. Beside the Health.
class HealthEffects : public engine::Component {
 public:
  struct Effect {
    std::shared_ptr<engine::Template> effect;
    float percentage = 0.5f;  // 0..1
    DESCRIBE(Effect, void, effect, percentage)
  };
  std::vector<Effect> effects;  // the first that fits is shown, one at a time
  DESCRIBE(HealthEffects, engine::Component, effects)

  void OnCreated() override;

 private:
  void OnHit();
  float Left() const;  // 0..1
  engine::Ref<engine::Object> currentEffect_;
  float endsAbove_ = 0;  // that share
};

/// Tells an animator how well somebody is, in as many steps as there are triggers.
class AnimationHPController : public engine::Component {
 public:
  engine::Ref<engine::Animator> animator;
  std::vector<std::string> parameters;  // the healthiest first
  engine::Ref<Health> healtController;
  DESCRIBE(AnimationHPController, engine::Component, animator, parameters, healtController)
  REQUIRED(animator, parameters, healtController)

  void OnStart() override;

 private:
  void UpdateAnimator();
};
