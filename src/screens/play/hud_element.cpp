#include "screens/play/hud_element.h"

#include "engine/canvas/button.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"

namespace States {

REGISTER_COMPONENT(HudElement)
REGISTER_COMPONENT(ActionButton)

namespace {
constexpr double Never = -1e9;
double lastPressTime = Never;
const engine::LoopStep reset(engine::Phase::Reset, [] { lastPressTime = Never; });
}  // namespace

double ActionButton::LastPressTime() { return lastPressTime; }

void ActionButton::OnCreated() {
  // HUD buttons that work while they are held down have no Button component. Other code checks
  // whether they are pressed.
  if (auto* button = Owner().Get<engine::Button>())
    button->clicked.Add(*this, [this] {
      lastPressTime = engine::Clock::SinceStart();
      OnClick();
    });
}

}  // namespace States
