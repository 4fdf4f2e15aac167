// Behaviours for the states of an animation controller:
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
  /// The speed factor, as a function of the clip's progress from 0 to 1.
  engine::Curve speedCurve = engine::Curve::Line(0, 2, 1, 1);
  DESCRIBE(AnimatorSpeedCurve, StateBehaviour, speedCurve)

  void UpdateSpeed(engine::Animator& animator, float normalizedTime);
  void OnEnter(engine::Animator& animator, float normalizedTime) override;
  void OnUpdate(engine::Animator& animator, float normalizedTime) override;
  void OnExit(engine::Animator& animator, float normalizedTime) override;

 private:
  float baseAnimatorSpeed_ = 1;
};

/// Starts the clip at a random time, so that a crowd doesn't move in step.
class RandomFrameOnStart : public engine::StateBehaviour {
 public:
  DESCRIBE(RandomFrameOnStart, StateBehaviour)
  void OnEnter(engine::Animator& animator, float normalizedTime) override;
};

}  // namespace Common::Behaviours::AnimatorStateBehaviours
