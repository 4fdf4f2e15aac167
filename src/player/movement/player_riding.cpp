// What PlayerMovement does while something else moves the body: a mount, a vehicle, a cut-scene.
#include "engine/animation/animator.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/movement/mountable.h"
#include "player/movement/player_movement.h"
#include "voxel/behaviours/cutscene_voxel_events.h"

namespace Dunmarl {

using engine::vec3;

Common::Claim PlayerMovement::SeeThroughEyes() const {
  return view_ ? Common::Claim(view_->needsFirst) : Common::Claim();
}

Standpoint PlayerMovement::PlaceOnFoot() const {
  if (parked_) return {parked_->position, engine::ToEuler(parked_->rotation).y};
  const float seat = (controller_->height - baseControllerHeight_) / 2;
  return {Owner().Position() - engine::Up * seat, Owner().Angles().y};
}

// Riding

/// The rider's head is at the top.
void PlayerMovement::SetHeight(float height) {
  controller_->height = height;
  RefreshCameraPos();
  if (auto* body = Owner().GetInChildren<PlayerGraphic>(engine::Search::All))
    body->Owner().SetLocalPosition(engine::Up * (height / 2 - baseControllerHeight_));
}

void PlayerMovement::Mount(Mountable& wanted) {
  if (currentlyMountedMountable_) Unmount();
  Mountable* mount = &wanted;
  if (!mount->canBeControlled()) mount = mount->GetClosestTrain();
  if (!mount) return;
  currentlyMountedMountable_ = mount;
  ridersView_ = SeeThroughEyes();
  if (mount->isVehicle)
    mount->MountVehicle(Owner());
  else
    mount->MountMob(Owner());
  currentlyMountedHeight_ = mount->GetMountHeight();
  // The feet stay on the ground; from now on they are those of the mount.
  Owner().SetPosition(Owner().Position() +
                      engine::Up * (currentlyMountedHeight_ - controller_->height) * 0.5f);
  SetHeight(currentlyMountedHeight_);

  if (mount->isFlying) {
    mode_ = Mode::MOUNTED_FLYING;
  } else if (mount->isVehicle) {
    mode_ = Mode::MOUNTED_VEHICLE;
    if (cameraTransform_) mount->SetCameraPosition(*cameraTransform_);
  } else {
    mode_ = Mode::MOUNTED;
  }
}

void PlayerMovement::Unmount() {
  ridersView_.Release();
  // Up and off its back, as far as the ceiling lets him.
  const float top = baseControllerHeight_ / 2 - controller_->radius,
              wanted = (currentlyMountedHeight_ + baseControllerHeight_ + 1) / 2;
  auto ceiling =
      engine::Physics::Sweep(engine::Physics::Sphere{Owner().Position(), controller_->radius},
                             engine::Up, wanted + top, Solid());
  if (Mountable* mount = currentlyMountedMountable_) mount->Unmount();
  SetHeight(baseControllerHeight_);
  Owner().SetPosition(Owner().Position() +
                      engine::Up * (ceiling ? std::max(ceiling->distance - top, 0.0f) : wanted));
  currentlyMountedMountable_ = nullptr;
  currentlyMountedHeight_ = 0;
  mode_ = Mode::WALKING;
  UpdateMode();
}

// Cut-scenes

/// The body stays in the container's hands until the cut-scene ends.
void PlayerMovement::Park(engine::Object& container) {
  EndCustomCutscene();
  parked_ = {.position = Owner().Position(),
             .rotation = Owner().Rotation(),
             .parent = Owner().Parent(),
             .layer = Owner().Layer(),
             .hands = Common::Claim(movementBlock),
             .body = Common::Claim(motor_->carried)};
  inCutscene_ = true;
  PerformMovement(0, 0);
  Walks(false);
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
  Park(container);
  parked_->eyes = SeeThroughEyes();
  Owner().SetLayerOfTree(engine::Layer::NoClipMode);
  if (auto* look = Owner().GetInChildren<GameUI::MouseLookController>()) {
    look->Owner().SetLocalPosition(vec3(0));
    look->Owner().SetLocalRotation(engine::NoTurn);
    parked_->look = Common::Claim(look->resting);
  }
}

void PlayerMovement::StartInteractiveCutscene(engine::Object& container) {
  StartCustomCutscene(container);
  inCutscene_ = false;
}

void PlayerMovement::Sit(engine::Object& container) {
  Park(container);
  parked_->sits = true;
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
  inCutscene_ = false;
  RefreshCameraPos();
}

}  // namespace Dunmarl
