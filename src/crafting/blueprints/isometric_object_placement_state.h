/*
 * Ties a building's placeable object, an orbiting camera and the on-screen controls together into
 * one screen. The start parameter brings in the object, the connector supplies the widgets, and
 * the state holds both while the screen is open. What StartState creates or borrows, FinishState
 * destroys or gives back.
 */
#pragma once

#include "common/core/claims.h"
#include "crafting/blueprints/isometric_camera.h"
#include "crafting/blueprints/isometric_placeable_blueprint.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "framework/states/pellmor_ui_state.h"
#include "player/input/universal_analog_input.h"

namespace States {

/// The object to place and its title. The screen destroys the object when it closes.
struct IsometricObjectPlacementStateStartParameter : StartParameter {
  // Must be set, with its blueprint loaded, before the screen is pushed: StartState reads its
  // bounds at once.
  engine::Ref<IsometricPlaceableBlueprint> obj;
  std::string title;
};

// StartState uses these widgets without testing them for null, which is why each is listed as
// REQUIRED. The two analog widgets together move the building; dragButton turns the camera.
class IsometricObjectPlacementStateConnector : public UIConnector {
 public:
  engine::Ref<GameUI::AnalogController> analog;
  engine::Ref<GameUI::SimpleRepeatButton> analogButton, dragButton;
  engine::Ref<engine::Button> backButton, acceptButton, rotateButton;
  engine::Ref<engine::Text> title;
  DESCRIBE(IsometricObjectPlacementStateConnector, UIConnector, analog, analogButton, dragButton,
           backButton, acceptButton, rotateButton, title)
  REQUIRED(analog, analogButton, dragButton, backButton, acceptButton, rotateButton, title)
};

/// The screen on which the player positions a building, seen from above. The game is paused
/// meanwhile.
class IsometricObjectPlacementState
    : public PellmorUIState<IsometricObjectPlacementStateConnector> {
 public:
  std::shared_ptr<engine::Template> cameraTemplate;
  std::shared_ptr<engine::Template> distanceBarrierTemplate;  // shows the limit of movement
  DESCRIBE(IsometricObjectPlacementState, PellmorUIState<IsometricObjectPlacementStateConnector>,
           cameraTemplate, distanceBarrierTemplate)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  // Leaving this way is the same as pressing the back button, so OnCancel asks the player first.
  engine::Button* WayOut() const override { return connector()->backButton; }
  void UpdateState() override;
  void FinishState() override;
  World world() const override { return {.drawn = true}; }

 private:
  void OnAcceptPlacement();
  void OnCancel();
  void OnRotate();

  engine::Ref<IsometricPlaceableBlueprint> placedObject_;
  engine::Ref<IsometricCamera> cam_;
  engine::Ref<engine::Object> distanceBarrier_;
  // Null if there was no main camera at the start; otherwise disabled until FinishState.
  engine::Ref<engine::Camera> playersCamera_;
  Common::Claim playerHidden_;
  // Empty until StartState, because it is built from the connector's widgets.
  std::optional<Gameplay::UniversalAnalogInput> analogInput_;
};

}  // namespace States
