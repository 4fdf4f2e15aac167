#pragma once

#include <functional>

#include "framework/states/pellmor_ui_state.h"

namespace States {

class CutScenesStateConnector : public UIConnector {
 public:
  DESCRIBE(CutScenesStateConnector, UIConnector)
};

struct CutScenesStateParameter : StartParameter {
  std::function<void()> onInitEnded;  // starts the cut-scene; called once the screen is open
};

/// The empty screen that covers the play screen during a cut-scene. Any press ends the scene.
class CutScenesState : public PellmorUIState<CutScenesStateConnector> {
 public:
  DESCRIBE(CutScenesState, PellmorUIState<CutScenesStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  bool canShowBanner() const override { return false; }
  bool showsPolicyPopup() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  World world() const override { return {.goesOn = true, .mouseCaught = true, .drawn = true}; }

 private:
  double started_ = 0;
};

}  // namespace States
