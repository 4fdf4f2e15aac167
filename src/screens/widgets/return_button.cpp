/*
 * Subscribes to the Button on the same object, if there is one, and pops the top state at each
 * click.
 */
#include "screens/widgets/return_button.h"

#include "engine/canvas/button.h"
#include "framework/states/state.h"

REGISTER_COMPONENT(ReturnButton)

void ReturnButton::OnStart() {
  using Common::Managers::Manager, Common::Managers::StateMachineManager;
  if (auto* button = Owner().Get<engine::Button>())
    button->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
}
