#pragma once

#include "engine/canvas/button.h"
#include "framework/managers/game_callbacks.h"
#include "framework/states/pellmor_ui_state.h"
#include "ports/factions.h"

namespace States {

class ChooseFactionStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> eastButton, westButton;
  DESCRIBE(ChooseFactionStateConnector, UIConnector, eastButton, westButton)
  REQUIRED(eastButton, westButton)
};

/// Opens in a world whose player hasn't joined a side yet.
class ChooseFactionState : public PellmorUIState<ChooseFactionStateConnector>,
                           public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(ChooseFactionState, PellmorUIState<ChooseFactionStateConnector>)

  void OnStart() override;
  void OnGameplayStarted() override;
  void StartState(const StartParameterPtr& parameter) override;
};

}  // namespace States
