/*
 * Fits an animator state to the length of the current act and tells the CutScenesManager when the
 * state is left. OnEnter stores the act's length and number, which OnUpdate and OnExit then rely
 * on.
 */
#include "cutscenes/cut_scene_tick.h"

#include "cutscenes/cut_scenes_manager.h"

REGISTER_COMPONENT(CutSceneTick)

using Common::Managers::Manager;

void CutSceneTick::OnEnter(engine::Animator& animator, float) {
  if (!Manager::Contains<CutScenesManager>()) return;
  const auto& scenes = Manager::Get<CutScenesManager>();
  // The length is 0 between scenes; the minimum keeps the divisions by it valid.
  cutSceneActTime_ = std::max(scenes.CurrentActTime(), 0.01f);
  act_ = scenes.CurrentAct();
  inProgress_ = false;
  animator.SetFloat("animationTime", 1 / cutSceneActTime_);
  animator.SetTrigger("FadeTrigger");
}

void CutSceneTick::OnUpdate(engine::Animator& animator, float normalizedTime) {
  // With an act of 5 s and a fadeTime of 1, this passes at 1 - 1/5 = 0.8, which is 4 s in.
  if (inProgress_ || normalizedTime < 1 - fadeTime / cutSceneActTime_) return;
  inProgress_ = true;
  animator.SetTrigger("FadeOutTrigger");
}

void CutSceneTick::OnExit(engine::Animator&, float) {
  if (!Manager::Contains<CutScenesManager>()) return;
  auto& scenes = Manager::Get<CutScenesManager>();
  // If a later act has already begun, the end of this act's animation must not end it.
  if (scenes.CurrentAct() == act_) scenes.OnPartEnd();
}
