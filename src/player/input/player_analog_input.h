#pragma once

#include "player/input/mouse_look_controller.h"
#include "screens/widgets/analog_controller.h"

namespace Gameplay {

/// On the player: a stick that turns the view for as long as a finger holds it off its centre. The
/// look control rests meanwhile.
class PlayerAnalogInput : public engine::Component {
 public:
  // Degrees a second for a finger that is a whole screen away from the centre
  static constexpr float rotationSpeedX = 900, rotationSpeedY = 450;
  bool isActive = false;
  DESCRIBE(PlayerAnalogInput, engine::Component, isActive)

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
