// The buttons of the play screen that belong to walking and flying.
#include "options/global_settings.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "screens/play/hud_element.h"

using Mode = GlobalSettings::MovingMode;

/// Goes down, where there is a down: in the air and under water.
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

/// Changes between walking and flying, and shows the other one.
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
