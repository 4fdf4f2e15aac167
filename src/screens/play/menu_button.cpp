#include "screens/play/hud_element.h"
#include "screens/play/play.h"

namespace States {

/// A HUD button that opens the pause menu:  <MenuButton panel="Crafting"/>
class MenuButton : public ActionButton {
 public:
  std::string panel;  // the panel to show; empty for the menu's default
  DESCRIBE(MenuButton, ActionButton, panel)

  bool Wanted() const override { return true; }
  void OnClick() override { OpenMenu(panel); }
};
REGISTER_COMPONENT(MenuButton)

}  // namespace States
