// What PlayerMovement does while something else moves the body: a mount, a vehicle, a cut-scene.
#include "engine/animation/animator.h"
#include "mobs/mountable.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/input/mouse_look_controller.h"
#include "player/movement/player_movement.h"
#include "screens/play/gameplay_state.h"
#include "voxel/behaviours/cutscene_voxel_events.h"

namespace Dunmarl {

using engine::vec3;
using MovingMode = GlobalSettings::MovingMode;

void PlayerMovement::SetFirstPerson(bool first) const {
  if (auto* camera = Owner().GetInChildren<Camera3rdPerson>()) camera->SetFirst(first);
}

// Riding

void PlayerMovement::Mount(Mountable& wanted) {
  SetFirstPerson(true);
  if (currentlyMountedMountable_) Unmount();
  Mountable* mount = &wanted;
  if (!mount->canBeControlled()) mount = mount->GetClosestTrain();
  if (!mount) return;
  currentlyMountedMountable_ = mount;
  if (mount->isVehicle)
    mount->MountVehicle(Owner());
  else
    mount->MountMob(Owner());
  currentlyMountedHeight_ = mount->GetMountHeight();
  Owner().SetPosition(Owner().Position() +
                      engine::Up * (currentlyMountedHeight_ - controller_->height + 0.01f));
  controller_->height = currentlyMountedHeight_;
  RefreshCameraPos();

  previousMode_ = GlobalSettings::mode();
  if (mount->isFlying) {
    mode_ = Mode::MOUNTED_FLYING;
    GlobalSettings::SetMode(MovingMode::FLYING);
  } else if (mount->isVehicle) {
    mode_ = Mode::MOUNTED_VEHICLE;
    if (cameraTransform_) mount->SetCameraPosition(*cameraTransform_);
  } else {
    mode_ = Mode::MOUNTED;
  }
  if (auto* screen = PlayScreen()) {
    screen->EnableFishingUI(false);
    screen->EnableMoveModeChange(false, mount->isFlying);
  }
}

void PlayerMovement::Unmount() {
  SetFirstPerson(false);
  if (Mountable* mount = currentlyMountedMountable_) mount->Unmount();
  controller_->height = baseControllerHeight_;
  Owner().SetPosition(Owner().Position() +
                      engine::Up * 0.5f * (currentlyMountedHeight_ + baseControllerHeight_ + 1));
  RefreshCameraPos();
  currentlyMountedMountable_ = nullptr;
  currentlyMountedHeight_ = 0;
  GlobalSettings::SetMode(previousMode_);
  mode_ = previousMode_ == MovingMode::FLYING ? Mode::FLYING : Mode::WALKING;
  if (auto* screen = PlayScreen()) {
    screen->EnableFishingUI(true);
    screen->EnableMoveModeChange(true, mode_ == Mode::FLYING);
  }
}

// Cut-scenes

/// The body stays in the container's hands until the cut-scene ends.
void PlayerMovement::Park(engine::Object& container) {
  EndCustomCutscene();
  parked_ = {Owner().Position(), Owner().Rotation(), Owner().Parent(), Owner().Layer()};
  inCutscene_ = true;
  EnableMovement(false);
  PerformMovement(0, 0);
  Walks(false);
  motor_->velocity = vec3(0);
  controller_->SetEnabled(false);
  Owner().SetParent(&container);
  Owner().SetLocalPosition(vec3(0));
  Owner().SetLocalRotation(engine::NoTurn);
}

void PlayerMovement::StartCutscene(engine::Object& container, const CutsceneVoxelEvents& cutscene) {
  Park(container);
  cutsceneAnimator_ = Owner().Add<engine::Animator>();
  cutsceneAnimator_->controller = cutscene.cutsceneAnimatorController;
  StartRoutine(EndAfter(cutsceneAnimator_, cutscene.duration));
}

engine::Routine PlayerMovement::EndAfter(engine::Ref<engine::Animator> motion, float seconds) {
  co_await engine::Seconds(seconds);
  if (motion) EndCustomCutscene();  // else it ended before
}

void PlayerMovement::StartCustomCutscene(engine::Object& container) {
  SetFirstPerson(true);
  Park(container);
  Owner().SetLayerOfTree(engine::Layer::NoClipMode);
  if (auto* look = Owner().GetInChildren<GameUI::MouseLookController>()) {
    look->Owner().SetLocalPosition(vec3(0));
    look->Owner().SetLocalRotation(engine::NoTurn);
    look->SetActive(false);
  }
}

void PlayerMovement::StartInteractiveCutscene(engine::Object& container) {
  StartCustomCutscene(container);
  inCutscene_ = false;
}

void PlayerMovement::EndCustomCutscene() {
  if (!parked_) return;
  engine::Destroy(cutsceneAnimator_);
  Owner().SetParent(parked_->parent);
  Owner().SetPosition(parked_->position);
  Owner().SetRotation(parked_->rotation);
  Owner().SetLayerOfTree(parked_->layer);
  parked_.reset();
  controller_->SetEnabled(true);
  inCutscene_ = false;
  EnableMovement(true);
  RefreshCameraPos();
  if (auto* look = Owner().GetInChildren<GameUI::MouseLookController>()) look->SetActive(true);
  SetFirstPerson(false);
}

}  // namespace Dunmarl
