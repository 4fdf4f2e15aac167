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

/// The screen "Who do you want to be?". It opens by itself when a new player first enters a world.
class ChangeClothesState : public PellmorUIState<ChangeClothesStateConnector>,
                           public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(ChangeClothesState, PellmorUIState<ChangeClothesStateConnector>)

  bool hasBackground() const override { return false; }
  World world() const override { return {.drawn = true}; }  // the world is seen behind it

  void OnStart() override;
  void OnGameplayStarted() override;
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->applyButton; }
  void UnfreezeState() override;
  void FinishState() override;
  void OnQuit() override { ReturnFigure(); }
  void OnApply();
  /// Returns to play, skipping the choice of a pet.
  void Leave() override { ReturnToPlay(); }

 private:
  /// Puts the player's body, which the preview borrowed, back into the world.
  void ReturnFigure() const;
};

}  // namespace States
