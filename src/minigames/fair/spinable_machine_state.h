#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "minigames/fair/slot_machine.h"

namespace States {

struct SpinableMachineStateStartParameter : StartParameter {
  engine::Ref<SpinableMachineController> machineController;
  engine::Ref<SpinableMachine> machine;  // lets the player get up when the screen closes; optional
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

  /// Needs a SpinableMachineStateStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  void OnAction();
  void OnReturn();

  SpinableMachineStateStartParameter start_;
  int multiplier_ = 1;  // applies to the next win of resources
};

}  // namespace States
