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

/// Tells the player that all free world slots are used, and lets him create another world anyway.
/// It passes its start parameter on to WorldNameSelectState.
class MaxWorldsState : public PellmorUIState<MaxWorldsConnector> {
 public:
  DESCRIBE(MaxWorldsState, PellmorUIState<MaxWorldsConnector>)

  void StartState(const StartParameterPtr& parameter) override;
};

}  // namespace States
