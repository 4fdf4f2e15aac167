#pragma once

#include "engine/canvas/button.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class ResetWorldPopUpStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton, resetButton;
  DESCRIBE(ResetWorldPopUpStateConnector, UIConnector, returnButton, resetButton)
  REQUIRED(returnButton, resetButton)
};

struct ResetWorldPopUpStateStartParameter : StartParameter {
  bool instantTestWorldReset = false;  // resets the world at once, without asking the player
};

/// Asks whether the world is to be loaded again as it was last saved.
class ResetWorldPopUpState : public PellmorUIState<ResetWorldPopUpStateConnector> {
 public:
  DESCRIBE(ResetWorldPopUpState, PellmorUIState<ResetWorldPopUpStateConnector>)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;

 private:
  static void OnReset();
};

}  // namespace States
