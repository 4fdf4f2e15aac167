/*
 * Narrows the main camera's view and claims the first-person view while the scope is used.
 */
#include "combat/weapons/sniper_rifle.h"

#include "common/scene/camera_handle.h"
#include "player/cameras/camera_3rd_person.h"

REGISTER_COMPONENT(SniperRifle)

void SniperRifle::SetScope(bool used) {
  if (used == scope()) return;
  // Both effects end first, so without a camera neither stays on.
  zoom_.End();
  firstPerson_.Release();
  engine::Camera* camera = used ? CameraHandle::Main() : nullptr;
  if (!camera) return;
  zoom_.Widen(*camera, -magnified);
  if (auto* rig = camera->Owner().GetInParents<Camera3rdPerson>())
    firstPerson_ = Common::Claim(rig->needsFirst);
}
