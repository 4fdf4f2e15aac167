#pragma once

#include "engine/animation/controller.h"

/// Put this on the animator state that a cut-scene triggers. It reports to the act when the state
/// ends:
///
///   <state name="Fly" clip="dragon/fly" speedBy="animationTime"> <CutSceneTick/> ... </state>
///
/// A clip of one second is stretched to the length of the act. The trigger "FadeTrigger" is set
/// when it begins, and "FadeOutTrigger" `fadeTime` before it ends.
class CutSceneTick : public engine::StateBehaviour {
 public:
  float fadeTime = 1;  // seconds before the act's end at which "FadeOutTrigger" is set
  DESCRIBE(CutSceneTick, StateBehaviour, fadeTime)

  void OnEnter(engine::Animator& animator, float normalizedTime) override;
  void OnUpdate(engine::Animator& animator, float normalizedTime) override;
  void OnExit(engine::Animator& animator, float normalizedTime) override;

 private:
  float cutSceneActTime_ = 0;
  int act_ = -1;
  bool inProgress_ = false;  // "FadeOutTrigger" has been set
};
