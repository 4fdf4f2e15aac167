#pragma once

#include "engine/canvas/button.h"
#include "framework/managers/game_callbacks.h"
#include "framework/states/pellmor_ui_state.h"
#include "player/looks/clothes_fragment.h"
#include "screens/play/play.h"

namespace States {

class ChangeClothesStateConnector : public UIConnector {
 public:
  engine::Ref<ClothesFragment> clothes;
  engine::Ref<engine::Button> applyButton;
  DESCRIBE(ChangeClothesStateConnector, UIConnector, clothes, applyButton)
  REQUIRED(clothes, applyButton)
};

/// Asks new players how they want to look, when they first come into a world.
class ChangeClothesState : public PellmorUIState<ChangeClothesStateConnector>,
                           public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(ChangeClothesState, PellmorUIState<ChangeClothesStateConnector>)

  bool hasBackground() const override { return false; }
  World world() const override { return {.drawn = true}; }  // it comes into sight just now

  void OnStart() override;
  void OnGameplayStarted() override;
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->applyButton; }
  void UnfreezeState() override;
  void FinishState() override;
  void OnQuit() override { ReturnFigure(); }
  void OnApply();
  /// Asks nothing more.
  void Leave() override { ReturnToPlay(); }

 private:
  /// The player's body is lent to this screen.
  void ReturnFigure() const;
};

}  // namespace States
