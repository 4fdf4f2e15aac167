#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "minigames/fair/slot_machine.h"

namespace States {

struct SpinableMachineStateStartParameter : StartParameter {
  engine::Ref<SpinableMachineController> machineController;
  /// The slot machine's seat, which the player leaves when the screen closes; optional.
  engine::Ref<SpinableMachine> machine;
};

class SpinableMachineStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton, actionButton;
  DESCRIBE(SpinableMachineStateConnector, UIConnector, returnButton, actionButton)
  REQUIRED(returnButton, actionButton)
};

/// A screen over the running world whose button spins a slot machine for free. It can't be left
/// during a spin, and closes by itself if the machine is destroyed.
class SpinableMachineState : public PellmorUIState<SpinableMachineStateConnector> {
 public:
  DESCRIBE(SpinableMachineState, PellmorUIState<SpinableMachineStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.goesOn = true, .drawn = true}; }

  /// Opens the screen for the machine in a SpinableMachineStateStartParameter. Without one the
  /// screen closes again.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  void OnAction();
  void OnReturn();

  SpinableMachineStateStartParameter start_;
  int multiplier_ = 1;  // multiplies the resources that the next spin wins
};

}  // namespace States
