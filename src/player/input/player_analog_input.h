#pragma once

#include "player/input/mouse_look_controller.h"
#include "screens/widgets/analog_controller.h"

namespace Gameplay {

/// The aiming stick on the attack button, so that one thumb can aim and shoot. It goes on the
/// player, and keeps turning the view while a finger holds it off centre. Other look input is
/// ignored meanwhile.
class PlayerAnalogInput : public engine::Component {
 public:
  // The turn rates in degrees a second for a finger one whole screen away from the stick's centre
  static constexpr float rotationSpeedX = 900, rotationSpeedY = 450;
  bool isActive = false;  // the aiming stick does nothing while this is false
  DESCRIBE(PlayerAnalogInput, engine::Component, isActive)

  /// Sets the aiming stick's graphic, and the button that receives its touches.
  void SetAnalog(GameUI::AnalogController& controller, GameUI::SimpleRepeatButton& stick);
  bool IsTouching() const { return touching_; }

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { Release(); }

 private:
  void Release();

  engine::Ref<GameUI::AnalogController> analog_;
  engine::Ref<GameUI::SimpleRepeatButton> analogStick_;
  engine::Ref<GameUI::MouseLookController> lookController_;
  Common::Claim look_;
  bool touching_ = false;
};

}  // namespace Gameplay
