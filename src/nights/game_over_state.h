#pragma once

#include "engine/canvas/button.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class GameOverStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnToMenuButton, loadLastSaveButton, restartGameButton;
  engine::Ref<TranslateText> survived, score;
  DESCRIBE(GameOverStateConnector, UIConnector, returnToMenuButton, loadLastSaveButton,
           restartGameButton, survived, score)
  REQUIRED(returnToMenuButton, loadLastSaveButton, restartGameButton, survived, score)
};

/// The player died, and chooses how it goes on.
class GameOverState : public PellmorUIState<GameOverStateConnector> {
 public:
  DESCRIBE(GameOverState, PellmorUIState<GameOverStateConnector>)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->loadLastSaveButton; }

 private:
  void ShowSurvivedTime() const;
  void ShowScore() const;
  static void OnReturn();
  static void OnLoadLastSave();
  static void OnRestart();
};

}  // namespace States
