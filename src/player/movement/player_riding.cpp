// What PlayerMovement does while something else moves the body: a mount, a vehicle, a cut-scene.
#include "engine/animation/animator.h"
#include "player/cameras/camera_3rd_person.h"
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
  Standpoint place = carried_->PlaceOnFoot();
  place.position.y -= (controller_->height - baseControllerHeight_) / 2;  // off the mount
  return place;
}

// Riding

/// The rider's head is at the top.
void PlayerMovement::SetHeight(float height) {
  controller_->height = height;
  RefreshCameraPos();
  if (auto* body = Owner().GetInChildren<PlayerGraphic>(engine::Search::All))
    body->Owner().SetLocalPosition(engine::Up * (height / 2 - baseControllerHeight_));
}

void PlayerMovement::Mount(Mountable& mount) {
  carried_->Free();
  Unmount();
  currentlyMountedMountable_ = mount;
  ridersView_ = SeeThroughEyes();
  mount.MountMob(Owner());
  currentlyMountedHeight_ = mount.GetMountHeight();
  // The feet stay on the ground; from now on they are those of the mount.
  Owner().SetPosition(Owner().Position() +
                      engine::Up * (currentlyMountedHeight_ - controller_->height) * 0.5f);
  SetHeight(currentlyMountedHeight_);
  mode_ = mount.isFlying ? Mode::MOUNTED_FLYING : Mode::MOUNTED;
}

void PlayerMovement::Unmount() {
  if (!RidesCreature()) return;
  ridersView_.Release();
  const float stands = (controller_->height - baseControllerHeight_) / 2;
  if (Mountable* mount = currentlyMountedMountable_) mount->Unmount();
  currentlyMountedMountable_ = nullptr;
  currentlyMountedHeight_ = 0;
  SetHeight(baseControllerHeight_);
  Owner().SetPosition(PlaceToStand(Owner().Position() - engine::Up * stands, Owner()));
  mode_ = Mode::WALKING;
  UpdateMode();
}

// Cut-scenes

void PlayerMovement::StartCutscene(engine::Object& container, const CutsceneVoxelEvents& cutscene) {
  engine::Object& place = engine::CreateObject("place", &container);
  place.Add<engine::Animator>().controller = cutscene.cutsceneAnimatorController;
  cutscene_ = Carried::Take(place, {.turns = true, .inCutscene = true});
  StartRoutine([](engine::Ref<engine::Object> place, float seconds) -> engine::Routine {
    co_await engine::Seconds(seconds);
    engine::Destroy(place);  // which lets him go
  }(place, cutscene.duration));
}

void PlayerMovement::ShowAt(engine::Object& container, bool inCutscene) {
  const vec3 eyes = cameraTransform_ ? cameraTransform_->LocalPosition() : vec3(0);
  cutscene_ = Carried::Take(
      container, {.place = -eyes, .turns = true, .looksAhead = true, .inCutscene = inCutscene});
}
void PlayerMovement::StartCustomCutscene(engine::Object& container) { ShowAt(container, true); }
void PlayerMovement::StartInteractiveCutscene(engine::Object& container) {
  ShowAt(container, false);
}

}  // namespace Dunmarl
