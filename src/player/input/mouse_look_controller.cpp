#include "player/input/mouse_look_controller.h"

#include "common/scene/camera_handle.h"
#include "common/scene/lens.h"
#include "player/input/input_touch_pad.h"
#include "screens/play/gameplay_state_connector.h"

namespace GameUI {

REGISTER_COMPONENT(MouseLookController)

namespace {
/// Degrees for one unit of InputTouchPad::Value. The rotation depends only on how far the hand
/// moves, not on the frame time.
constexpr float DegreesAUnit = 1 / 60.0f / 0.02f;
constexpr float MaxPitch = 89;
}  // namespace

void MouseLookController::SetConnector(States::GameplayStateConnector& view) {
  cameraButton_ = view.rotateButton;
}

void MouseLookController::OnCreated() {
  if (!transformToRotateInYAxis) transformToRotateInYAxis = Owner().Parent();
}

void MouseLookController::OnFrame() {
  if (!cameraButton_ || resting) return;
  engine::vec2 drag = InputTouchPad::Value();
  if (drag == engine::vec2(0)) return;
  // A zoomed view turns more slowly, so that aiming is as precise as it looks.
  engine::Camera* camera = CameraHandle::Main();
  const float zoom = camera ? std::min(camera->fieldOfView / Lens::Of(*camera).Base(), 1.0f) : 1;
  Turn(drag * engine::vec2(mouseSensitivityX, mouseSensitivityY) * DegreesAUnit * zoom);
}

void MouseLookController::Turn(engine::vec2 degrees) {
  if (transformToRotateInYAxis)
    transformToRotateInYAxis->SetRotation(engine::FromEuler({0, degrees.x, 0}) *
                                          transformToRotateInYAxis->Rotation());
  engine::vec3 forward = Owner().LocalRotation() * engine::Forward;
  float pitch = glm::degrees(std::asin(std::clamp(forward.y, -1.0f, 1.0f)));
  Owner().SetLocalAngles({-std::clamp(pitch + degrees.y, -MaxPitch, MaxPitch), 0, 0});
}

}  // namespace GameUI
