#pragma once

#include "engine/canvas/button.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class MaxWorldsConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton, watchAdButton;
  DESCRIBE(MaxWorldsConnector, UIConnector, returnButton, watchAdButton)
  REQUIRED(returnButton, watchAdButton)
};

/// The player has as many worlds as are free. He can have another one all the same: the screen
/// leads on to its name, with the parameter that it got itself.
class MaxWorldsState : public PellmorUIState<MaxWorldsConnector> {
 public:
  DESCRIBE(MaxWorldsState, PellmorUIState<MaxWorldsConnector>)

  void StartState(const StartParameterPtr& parameter) override;
};

}  // namespace States
