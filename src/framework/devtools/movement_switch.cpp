/*
 * Each press of R swaps the motor between two pairs of speed and jump height; until the first
 * press, the motor keeps its own values.
 */
#include "framework/devtools/movement_switch.h"

#include "engine/input/input.h"

REGISTER_COMPONENT(MovementSwitch)

void MovementSwitch::OnFrame() {
  if (!motor || !engine::Input::Pressed(engine::Key::R)) return;
  speedOn = !speedOn;
  motor->SetMaxSpeed(speedOn ? 15 : 4);
  motor->SetBaseJumpHeight(speedOn ? 1.5f : 0.5f);
}
