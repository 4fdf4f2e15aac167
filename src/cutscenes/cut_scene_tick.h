#pragma once

#include "engine/animation/controller.h"

/// On the state of a figure that a cut-scene sets in motion:
///
///   <state name="Fly" clip="dragon/fly" speedBy="animationTime"> <CutSceneTick/> ... </state>
///
/// The clip, one second long, lasts as long as the act. The triggers "FadeTrigger" and
/// "FadeOutTrigger" are set when it begins and shortly before its end.
class CutSceneTick : public engine::StateBehaviour {
 public:
  float fadeTime = 1;  // seconds before the end
  DESCRIBE(CutSceneTick, StateBehaviour, fadeTime)

  void OnEnter(engine::Animator& animator, float normalizedTime) override;
  void OnUpdate(engine::Animator& animator, float normalizedTime) override;
  void OnExit(engine::Animator& animator, float normalizedTime) override;

 private:
  float cutSceneActTime_ = 0;
  int act_ = -1;
  bool inProgress_ = false;  // it fades out
};
