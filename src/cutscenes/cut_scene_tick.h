#pragma once

#include "engine/animation/controller.h"

/// Put this on the animator state that a cut-scene triggers. When the state ends, it reports that
/// the animation of the current CutSceneAct is finished:
///
///   <state name="Fly" clip="dragon/fly" speedBy="animationTime"> <CutSceneTick/> ... </state>
///
/// A clip of one second is stretched to the length of the act. The trigger "FadeTrigger" is set
/// when it begins, and "FadeOutTrigger" `fadeTime` before it ends.
class CutSceneTick : public engine::StateBehaviour {
 public:
  float fadeTime = 1;  // seconds before the end of the CutSceneAct at which "FadeOutTrigger" is set
  DESCRIBE(CutSceneTick, StateBehaviour, fadeTime)

  void OnEnter(engine::Animator& animator, float normalizedTime) override;
  void OnUpdate(engine::Animator& animator, float normalizedTime) override;
  void OnExit(engine::Animator& animator, float normalizedTime) override;

 private:
  float cutSceneActTime_ = 0;
  int act_ = -1;
  bool inProgress_ = false;  // "FadeOutTrigger" has been set
};
