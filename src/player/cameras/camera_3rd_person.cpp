#include "player/cameras/camera_3rd_person.h"

REGISTER_COMPONENT(Camera3rdPerson)

void Camera3rdPerson::SetFirst(bool first) {
  first_ = first;
  Owner().SetLocalPosition(first ? engine::vec3(0) : cameraPosition);
}

void Camera3rdPerson::OnLateFrame() {}
