// The HUD's buttons for going down and for switching between walking and flying.
#include "options/global_settings.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "screens/play/hud_element.h"

using Mode = GlobalSettings::MovingMode;

/// The HUD's button for going down. It is shown while the player flies or swims.
class FallButton : public States::ActionButton {
 public:
  DESCRIBE(FallButton, ActionButton)
  bool Wanted() const override {
    const Player* player = Player::get();
    return ActionButton::Wanted() &&
           (!player || player->Movement().isFlying() ||
            (player->Movement().Underwater() && !player->Movement().IsMounted()));
  }
};
REGISTER_COMPONENT(FallButton)

/// The HUD's button that switches between walking and flying. Its icon shows the mode it switches
/// to.
class MoveModeButton : public States::ActionButton {
 public:
  engine::Ref<engine::Object> walkModeSprite, flyModeSprite;
  DESCRIBE(MoveModeButton, ActionButton, walkModeSprite, flyModeSprite)
  REQUIRED(walkModeSprite, flyModeSprite)

  bool Wanted() const override {
    const Player* player = Player::get();
    return ActionButton::Wanted() && !(player && player->Movement().IsMounted());
  }
  void OnClick() override {
    GlobalSettings::SetMode(GlobalSettings::mode() == Mode::FLYING ? Mode::WALKING : Mode::FLYING);
  }
  void OnGui() override {
    const bool flies = GlobalSettings::mode() == Mode::FLYING;
    walkModeSprite->SetActive(flies);
    flyModeSprite->SetActive(!flies);
  }
};
REGISTER_COMPONENT(MoveModeButton)
