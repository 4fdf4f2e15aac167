#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"
#include "screens/widgets/simple_repeat_button.h"

namespace States {
class GameplayStateConnector;
}

namespace GameUI {

/// On the node that carries the player's camera: dragging, or a caught mouse, turns the view. The
/// body turns to the sides, this node up and down, never quite to the vertical.
class MouseLookController : public engine::Component {
 public:
  engine::Ref<engine::Object> transformToRotateInYAxis;       // the body; else the parent
  float mouseSensitivityX = 0.5f, mouseSensitivityY = 0.25f;  // 1.2 is 0.1 degrees a pixel
  DESCRIBE(MouseLookController, engine::Component, transformToRotateInYAxis, mouseSensitivityX,
           mouseSensitivityY)

  void SetConnector(States::GameplayStateConnector& view);
  /// The hand has no say as long as something else turns the view.
  Common::Claims resting;
  /// Degrees to the right and up.
  void Turn(engine::vec2 degrees);

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<SimpleRepeatButton> cameraButton_;
};

}  // namespace GameUI
