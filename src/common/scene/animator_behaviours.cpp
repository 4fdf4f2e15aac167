/*
 * Changes an animator's speed or starting point through the callbacks of its states. Both speed
 * behaviours save the current speed in OnEnter and put it back in OnExit, so OnEnter must come
 * first.
 */
#include "common/scene/animator_behaviours.h"

#include "engine/animation/animator.h"

namespace Common::Behaviours::AnimatorStateBehaviours {

REGISTER_COMPONENT(AnimatorSpeed)
REGISTER_COMPONENT(AnimatorSpeedCurve)
REGISTER_COMPONENT(RandomFrameOnStart)

void AnimatorSpeed::OnEnter(engine::Animator& animator, float) {
  baseAnimatorSpeed_ = std::exchange(animator.speed, speed);
}
void AnimatorSpeed::OnUpdate(engine::Animator& animator, float) { animator.speed = speed; }
void AnimatorSpeed::OnExit(engine::Animator& animator, float) {
  animator.speed = baseAnimatorSpeed_;
}

void AnimatorSpeedCurve::UpdateSpeed(engine::Animator& animator, float normalizedTime) {
  // Scales the saved speed, not the current one, or the factors would pile up with each update.
  // Whole loops are dropped: a time of 2.25 reads the curve at 0.25.
  animator.speed = baseAnimatorSpeed_ * speedCurve.At(std::fmod(normalizedTime, 1.0f));
}

void AnimatorSpeedCurve::OnEnter(engine::Animator& animator, float normalizedTime) {
  baseAnimatorSpeed_ = animator.speed;
  UpdateSpeed(animator, normalizedTime);
}
void AnimatorSpeedCurve::OnUpdate(engine::Animator& animator, float normalizedTime) {
  UpdateSpeed(animator, normalizedTime);
}
void AnimatorSpeedCurve::OnExit(engine::Animator& animator, float) {
  animator.speed = baseAnimatorSpeed_;
}

void RandomFrameOnStart::OnEnter(engine::Animator& animator, float) {
  animator.Play(animator.StateName(), engine::Random::Value());
}

}  // namespace Common::Behaviours::AnimatorStateBehaviours
