#include "player/input/mouse_look_controller.h"

#include "common/scene/camera_handle.h"
#include "common/scene/lens.h"
#include "player/input/input_touch_pad.h"
#include "screens/play/gameplay_state_connector.h"

namespace GameUI {

REGISTER_COMPONENT(MouseLookController)

namespace {
/// Turning follows the hand's way, however long a frame takes.
constexpr float DegreesAUnit = 1 / 60.0f / 0.02f;
constexpr float Steepest = 89;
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
  // Who sees something from nearer aims as finely as he sees.
  engine::Camera* camera = CameraHandle::Main();
  const float seen = camera ? std::min(camera->fieldOfView / Lens::Of(*camera).Base(), 1.0f) : 1;
  Turn(drag * engine::vec2(mouseSensitivityX, mouseSensitivityY) * DegreesAUnit * seen);
}

void MouseLookController::Turn(engine::vec2 degrees) {
  if (transformToRotateInYAxis)
    transformToRotateInYAxis->SetRotation(engine::FromEuler({0, degrees.x, 0}) *
                                          transformToRotateInYAxis->Rotation());
  engine::vec3 ahead = Owner().LocalRotation() * engine::Forward;
  float height = glm::degrees(std::asin(std::clamp(ahead.y, -1.0f, 1.0f)));
  Owner().SetLocalAngles({-std::clamp(height + degrees.y, -Steepest, Steepest), 0, 0});
}

}  // namespace GameUI
