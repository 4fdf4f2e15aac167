#include "combat/weapons/sniper_rifle.h"

#include "common/scene/camera_handle.h"
#include "player/cameras/camera_3rd_person.h"

REGISTER_COMPONENT(SniperRifle)

void SniperRifle::SetScope(bool used) {
  if (used == scope()) return;
  zoom_.End();
  eyes_.Release();
  engine::Camera* camera = used ? CameraHandle::Main() : nullptr;
  if (!camera) return;
  zoom_.Widen(*camera, -magnified);
  if (auto* place = camera->Owner().GetInParents<Camera3rdPerson>())
    eyes_ = Common::Claim(place->needsFirst);
}
