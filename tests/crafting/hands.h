// Helpers that let a test aim and press buttons as the player does, in the whole game.
#pragma once

#include "crafting/blueprints/blueprint_controller.h"
#include "engine/canvas/button.h"
#include "engine/graphics/camera.h"
#include "player/hover/camera_events_sender.h"
#include "screens/play/gameplay_state_connector.h"
#include "tests/worlds/play.h"

namespace Play {

inline engine::Object& ThePlayer() { return *engine::FindTagged("Player"); }
inline States::GameplayStateConnector& View() { return *States::GameplayStateConnector::Current(); }

/// Points the player's camera at this position. The next frame resets it.
inline void LookAt(engine::vec3 at) {
  engine::Object& camera = ThePlayer().GetInChildren<engine::Camera>()->Owner();
  camera.SetPosition(ThePlayer().Position() + engine::Up);
  camera.LookAt(at);
  ThePlayer().Get<CameraEventsSender>()->OnFrame();
  ThePlayer().Get<BlueprintController>()->OnFrame();
}
inline void Press(engine::Object* button) {
  button->SetActive(true);
  button->Get<engine::Button>()->Click();
}

}  // namespace Play
