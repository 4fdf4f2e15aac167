#pragma once

#include "framework/managers/game_callbacks.h"

/// On the player's object: brings it back to where it stood when the world was saved, and in a new
/// world to a good place to begin at.
class PlayerPosition : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  /// Else a walking player lands from high above.
  bool overwriteYOffset = false;
  DESCRIBE(PlayerPosition, engine::Component, overwriteYOffset)

  /// The next time, the player begins at the world's start.
  static void Forget(const std::string& worldId);
  static void ClearPositionFromThisWorld();

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnGameplayStarted() override;
  void OnGameSavedFrequent() override;

 private:
  void GoToStart();

  bool landing_ = false;  // still on the way down to where it is stored
};
