/*
 * Connects animated objects to cut-scenes. An AnimatorHandler registers its animator under a key,
 * and a part then calls DoJob on the worker beside that animator. The derived workers do their own
 * job first and leave the text to the base class.
 */
#include "cutscenes/cut_scene_worker.h"

#include "cutscenes/cut_scenes_manager.h"

REGISTER_COMPONENT(AnimatorHandler)
REGISTER_COMPONENT(CutSceneWorker)
REGISTER_COMPONENT(CameraMoverWorker)
REGISTER_COMPONENT(FireParticlesWorker)
REGISTER_COMPONENT(ImageSwapWorker)

using Common::Managers::Manager;

void AnimatorHandler::OnCreated() {
  if (!animator) animator = Owner().GetInChildren<engine::Animator>();
  if (Manager::Contains<CutScenesManager>())
    Manager::Get<CutScenesManager>().RegisterAnimator(key, *this);
}

void CutSceneWorker::DoJob(const WorkerParameter& parameter) {
  if (!translationText || parameter.text.empty()) return;
  translationText->translationKey = parameter.text;
  translationText->ForceRefresh();
}

void CameraMoverWorker::DoJob(const WorkerParameter& parameter) {
  if (parameter.caller) {
    Owner().SetPosition(parameter.caller->Position());
    // Only the turn about the vertical axis is copied, so the camera rig stays level when the
    // subject is tilted.
    Owner().SetAngles({0, parameter.caller->Angles().y, 0});
  }
  cameraHolder->SetActive(true);
  // No CleanUp undoes this, so the cut-scene's camera stays on through later acts until
  // CutScenesManager::End enables the player's again.
  if (auto* eyes = Manager::Get<CutScenesManager>().PlayersCamera()) eyes->SetEnabled(false);
  CutSceneWorker::DoJob(parameter);
}

void FireParticlesWorker::DoJob(const WorkerParameter& parameter) {
  particles->Owner().SetActive(true);
  CutSceneWorker::DoJob(parameter);
}
void FireParticlesWorker::CleanUp() {
  if (particles) particles->Owner().SetActive(false);
}

void ImageSwapWorker::DoJob(const WorkerParameter& parameter) {
  // Without a sprite, as from a plain CutScenePart, the image stays as it is.
  if (imageToSwap && parameter.newSprite) {
    imageToSwap->sprite = parameter.newSprite;
    imageToSwap->SetEnabled(true);
  }
  CutSceneWorker::DoJob(parameter);
}
void ImageSwapWorker::CleanUp() {
  if (imageToSwap) imageToSwap->SetEnabled(false);
}
