// What states of an animated object can do besides playing their clip:
//
//   <state name="Idle" clip="figures/two-legs/idle"> <RandomFrameOnStart/> </state>
#pragma once

#include "engine/animation/controller.h"

namespace Common::Behaviours::AnimatorStateBehaviours {

/// Sets the speed of the whole animator while its state is active.
class AnimatorSpeed : public engine::StateBehaviour {
 public:
  float speed = 1;
  DESCRIBE(AnimatorSpeed, StateBehaviour, speed)

  void OnEnter(engine::Animator& animator, float normalizedTime) override;
  void OnUpdate(engine::Animator& animator, float normalizedTime) override;
  void OnExit(engine::Animator& animator, float normalizedTime) override;

 private:
  float baseAnimatorSpeed_ = 1;
};

/// Plays parts of a state's clip faster than others.
class AnimatorSpeedCurve : public engine::StateBehaviour {
 public:
  /// The factor of the animator's speed, over a pass of the clip from 0 to 1.
  engine::Curve speedCurve = engine::Curve::Line(0, 2, 1, 1);
  DESCRIBE(AnimatorSpeedCurve, StateBehaviour, speedCurve)

  void UpdateSpeed(engine::Animator& animator, float normalizedTime);
  void OnEnter(engine::Animator& animator, float normalizedTime) override;
  void OnUpdate(engine::Animator& animator, float normalizedTime) override;
  void OnExit(engine::Animator& animator, float normalizedTime) override;

 private:
  float baseAnimatorSpeed_ = 1;
};

/// Begins anywhere in the clip, so that a crowd doesn't move in step.
class RandomFrameOnStart : public engine::StateBehaviour {
 public:
  DESCRIBE(RandomFrameOnStart, StateBehaviour)
  void OnEnter(engine::Animator& animator, float normalizedTime) override;
};

}  // namespace Common::Behaviours::AnimatorStateBehaviours
