#pragma once

#include "engine/core/object.h"
#include "screens/widgets/simple_repeat_button.h"

namespace States {
class GameplayStateConnector;
}

namespace GameUI {

/// On the node that carries the player's camera: dragging, or a caught mouse, turns the view. The
/// body turns to the sides, this node up and down.
class MouseLookController : public engine::Component {
 public:
  engine::Ref<engine::Object> transformToRotateInYAxis;  // the body; else the parent
  float mouseSensitivityX = 0.5f, mouseSensitivityY = 0.25f;
  DESCRIBE(MouseLookController, engine::Component, transformToRotateInYAxis, mouseSensitivityX,
           mouseSensitivityY)

  void SetConnector(States::GameplayStateConnector& view);
  /// Off while something else turns the view.
  void SetActive(bool active) { isActive_ = active; }

  void OnStart() override;
  void OnFrame() override;

 private:
  engine::Ref<SimpleRepeatButton> cameraButton_;
  bool isActive_ = true;
};

}  // namespace GameUI
