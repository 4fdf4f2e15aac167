#pragma once

#include "framework/states/pellmor_ui_state.h"

namespace States {

class GameplayStateConnector : public UIConnector {
 public:
  DESCRIBE(GameplayStateConnector, UIConnector)
};

/// The screen over the running world. A caught mouse turns the view; Escape lets it go, and a click
/// catches it again.
class GameplayState : public PellmorUIState<GameplayStateConnector> {
 public:
  DESCRIBE(GameplayState, PellmorUIState<GameplayStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// May be given a ShouldSaveParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;
};

}  // namespace States
