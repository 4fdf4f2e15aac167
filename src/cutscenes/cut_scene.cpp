/*
 * Turns the written settings of an act into running animations. CutSceneAct::Run starts each part
 * below it and adds up the animators they triggered, a sum that the CutScenesManager counts down
 * as they finish. Animators are looked up by key at each use, so an actor may appear or vanish
 * between acts.
 */
#include "cutscenes/cut_scene.h"

#include "cutscenes/cut_scenes_manager.h"
#include "engine/core/log.h"

REGISTER_COMPONENT(CutScenePart)
REGISTER_COMPONENT(CutScenePartCustom)
REGISTER_COMPONENT(CutScenePartSwapImage)
REGISTER_COMPONENT(CutSceneAct)
REGISTER_COMPONENT(CutScene)

using Common::Managers::Manager;

engine::Animator* AnimatorSetting::animator() const {
  return Manager::Get<CutScenesManager>().GetAnimator(animatorKey);
}
CutSceneWorker* AnimatorSetting::worker() const {
  engine::Animator* figure = animator();
  return figure ? figure->Owner().Get<CutSceneWorker>() : nullptr;
}

int CutScenePart::Run(const WorkerParameter& shared) {
  int running = 0;
  for (const auto& setting : settings) {
    engine::Animator* animator = setting.animator();
    if (!animator) {
      engine::Log::Error("No animator! There is no \"", setting.animatorKey, "\" in the world.");
      // A missing animator isn't counted, because it could never report its end and the act would
      // wait for its timeout.
      continue;
    }
    if (CutSceneWorker* worker = setting.worker()) {
      // Each actor gets a copy, so that one setting's text doesn't reach the next actor.
      WorkerParameter own = shared;
      own.text = setting.textTranslationKey;
      // The worker goes first, so that text and picture are set before the animation is triggered.
      worker->DoJob(own);
    }
    animator->SetTrigger(setting.animatorTriggerKey);
    ++running;
  }
  return running;
}

int CutScenePart::RunAnimators(engine::Object* caller) { return Run({.caller = caller}); }

void CutScenePart::CleanUp() {
  for (const auto& setting : settings)
    if (CutSceneWorker* worker = setting.worker()) worker->CleanUp();
}

int CutScenePartCustom::RunAnimators(engine::Object* caller) {
  // The figure must exist before the settings are run, so that they can find an animator that it
  // registers.
  figure_ = engine::Instantiate(*animatorObjectTemplate);
  return CutScenePart::RunAnimators(caller);
}

void CutScenePartCustom::CleanUp() {
  // The workers are reached through their animators, so they clean up before the figure is
  // destroyed.
  CutScenePart::CleanUp();
  engine::Destroy(figure_);
}

int CutScenePartSwapImage::RunAnimators(engine::Object* caller) {
  return Run({.newSprite = newSprite, .caller = caller});
}

int CutSceneAct::Run(engine::Object* caller) const {
  int running = 0;
  for (auto* part : Owner().GetAllInChildren<CutScenePart>()) running += part->RunAnimators(caller);
  return running;
}

void CutSceneAct::CleanUp() const {
  for (auto* part : Owner().GetAllInChildren<CutScenePart>()) part->CleanUp();
}
