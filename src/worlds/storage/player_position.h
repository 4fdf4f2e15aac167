#pragma once

#include "framework/managers/game_callbacks.h"

/// On the player's object: brings it back to where it stood when the world was saved. In a new
/// world it stays where it is.
class PlayerPosition : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(PlayerPosition, engine::Component)

  /// The next time, the player begins at the world's start.
  static void Forget(const std::string& worldId);

  void OnCreated() override;
  void OnGameplayStarted() override;
  void OnGameSavedFrequent() override;
};
