#include "player/input/mouse_look_controller.h"

#include "common/scene/input_touch_pad.h"
#include "screens/play/gameplay_state_connector.h"

namespace GameUI {

REGISTER_COMPONENT(MouseLookController)

namespace {
/// Turning follows the hand's way, however long a frame takes.
constexpr float DegreesAUnit = 1 / 60.0f / 0.02f;
}  // namespace

void MouseLookController::SetConnector(States::GameplayStateConnector& view) {
  cameraButton_ = view.rotateButton;
}

void MouseLookController::OnStart() {
  if (!transformToRotateInYAxis) transformToRotateInYAxis = Owner().Parent();
}

void MouseLookController::OnFrame() {
  if (!cameraButton_ || !isActive_) return;
  engine::vec2 drag = InputTouchPad::Value();
  if (glm::length(drag) <= 0.01f) return;
  drag *= engine::vec2(mouseSensitivityX, mouseSensitivityY) * DegreesAUnit;
  transformToRotateInYAxis->SetRotation(engine::FromEuler({0, drag.x, 0}) *
                                        transformToRotateInYAxis->Rotation());
  engine::quat before = Owner().LocalRotation();
  Owner().Rotate({-drag.y, 0, 0});
  // Never over the top.
  if (glm::dot(Owner().Forward(), transformToRotateInYAxis->Forward()) < 0)
    Owner().SetLocalRotation(before);
}

}  // namespace GameUI
