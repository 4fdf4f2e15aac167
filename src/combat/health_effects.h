// Components that show how badly an object is damaged.
#pragma once

#include "combat/health.h"
#include "engine/animation/animator.h"
#include "engine/core/template.h"

/// Spawns an effect such as smoke when a hit leaves less than a fraction of the hit points, and
/// removes it once they are restored. Needs a Health on the same object.
class HealthEffects : public engine::Component {
 public:
  struct Effect {
    std::shared_ptr<engine::Template> effect;
    float percentage = 0.5f;  // the effect appears below this fraction of maxHp, 0..1
    DESCRIBE(Effect, void, effect, percentage)
  };
  std::vector<Effect> effects;  // shows the first whose `percentage` is above the hit points left
  DESCRIBE(HealthEffects, engine::Component, effects)

  void OnCreated() override;

 private:
  void OnHit();
  float HealthFraction() const;
  engine::Ref<engine::Object> currentEffect_;
  float endsAbove_ = 0;  // the hit point fraction at which the shown effect is removed
};

/// Divides the hit points into equal bands, and sets the animator trigger of the current band.
class AnimationHPController : public engine::Component {
 public:
  engine::Ref<engine::Animator> animator;
  /// Animator trigger names, one per hit point band, the healthiest first.
  std::vector<std::string> parameters;
  engine::Ref<Health> healtController;
  DESCRIBE(AnimationHPController, engine::Component, animator, parameters, healtController)
  REQUIRED(animator, parameters, healtController)

  void OnStart() override;

 private:
  void UpdateAnimator();
};
