/*
 * Runs free spins from a screen's button and carries the multiplier from one payout into the next
 * spin. UpdateState checks the machine on each call, and closes the screen once there is none.
 */
#include "minigames/fair/spinable_machine_state.h"

namespace States {

REGISTER_COMPONENT(SpinableMachineStateConnector)
REGISTER_COMPONENT(SpinableMachineState)

void SpinableMachineState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  const auto* start = dynamic_cast<SpinableMachineStateStartParameter*>(parameter.get());
  // Without a matching parameter machineController stays null, so the next UpdateState closes the
  // screen.
  start_ = start ? *start : SpinableMachineStateStartParameter();
  multiplier_ = 1;
  connector()->actionButton->clicked.Add(*this, [this] { OnAction(); });
  connector()->returnButton->clicked.Add(*this, [this] { OnReturn(); });
}

void SpinableMachineState::UpdateState() {
  PellmorScreen::UpdateState();
  if (!start_.machineController) return OnReturn();
  // Leaving is locked too, because the callback of a running spin writes this screen's
  // multiplier_.
  connector()->actionButton->interactable = connector()->returnButton->interactable =
      !start_.machineController->isSpinning();
}

void SpinableMachineState::OnAction() {
  if (SpinableMachineController* reels = start_.machineController)
    reels->Spin(
        [this, reels](const SpinResult& spin) { multiplier_ = reels->PayOut(spin, multiplier_); });
}

void SpinableMachineState::OnReturn() {
  if (start_.machine) start_.machine->Quit();
  Common::Managers::Manager::Get<Common::Managers::StateMachineManager>().PopState();
}

}  // namespace States
