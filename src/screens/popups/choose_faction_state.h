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

/// Lets the player choose an army. It opens by itself in a world where no side is chosen yet.
class ChooseFactionState : public PellmorUIState<ChooseFactionStateConnector>,
                           public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(ChooseFactionState, PellmorUIState<ChooseFactionStateConnector>)

  void OnStart() override;
  void OnGameplayStarted() override;
  void StartState(const StartParameterPtr& parameter) override;
};

}  // namespace States
