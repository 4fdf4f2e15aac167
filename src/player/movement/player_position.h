#pragma once

#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"

/// Saves the player's position and view direction for each world, and restores them when play
/// starts. In a new world it puts the player at the spawn point.
class PlayerPosition : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(PlayerPosition, engine::Component)

  /// Deletes the saved position, so that the player next starts at that world's spawn point.
  static void Forget(const std::string& worldId);
  static void ClearPositionFromThisWorld();

  void OnCreated() override;
  void OnGameplayStarted() override;
  void OnGameSavedFrequent() override;
  void OnMomentKept() override;

 private:
  void GoToStart();
  /// Waits for the terrain, then spawns `ride`, a vehicle or a mount, and seats the player on it.
  engine::Routine GetOn(std::shared_ptr<engine::Template> ride);
  /// Returns the player's position and view direction as they are saved: "x y z yaw pitch".
  std::string Text() const;
  /// Returns the object that pitches with the view, or null.
  engine::Object* Eyes() const;
};
