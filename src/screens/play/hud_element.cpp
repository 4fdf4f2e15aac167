#include "screens/play/hud_element.h"

#include "engine/canvas/button.h"

namespace States {

REGISTER_COMPONENT(HudElement)
REGISTER_COMPONENT(ActionButton)

void ActionButton::OnCreated() {
  // Those that are held have none: others ask whether they are pressed.
  if (auto* button = Owner().Get<engine::Button>())
    button->clicked.Add(*this, [this] { OnClick(); });
}

}  // namespace States
