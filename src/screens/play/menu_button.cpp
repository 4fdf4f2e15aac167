#include "screens/play/hud_element.h"
#include "screens/play/play.h"

namespace States {

/// Opens the menu:  <MenuButton panel="Crafting"/>
class MenuButton : public ActionButton {
 public:
  std::string panel;  // none: the menu's own choice
  DESCRIBE(MenuButton, ActionButton, panel)

  bool Wanted() const override { return true; }
  void OnClick() override { OpenMenu(panel); }
};
REGISTER_COMPONENT(MenuButton)

}  // namespace States
