#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"
#include "screens/widgets/simple_repeat_button.h"

namespace States {
class GameplayStateConnector;
}

namespace GameUI {

/// Turns the view by the mouse or a dragging finger. It goes on the player's eyes: it yaws the
/// body, and pitches its own object to just short of vertical.
class MouseLookController : public engine::Component {
 public:
  engine::Ref<engine::Object> transformToRotateInYAxis;  // the object to yaw; by default the parent
  /// Factors on the horizontal and vertical look input. With default settings, 1.2 turns the view
  /// by 0.1 degrees a pixel.
  float mouseSensitivityX = 0.5f, mouseSensitivityY = 0.25f;
  DESCRIBE(MouseLookController, engine::Component, transformToRotateInYAxis, mouseSensitivityX,
           mouseSensitivityY)

  /// Binds this controller to the play screen's HUD. Until then it ignores look input.
  void SetConnector(States::GameplayStateConnector& view);
  /// While claimed, look input is ignored. `Turn` still works.
  Common::Claims resting;
  /// Turns the view by degrees to the right (x) and up (y).
  void Turn(engine::vec2 degrees);

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<SimpleRepeatButton> cameraButton_;
};

}  // namespace GameUI
