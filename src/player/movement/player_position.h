#pragma once

#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"

/// On the player's object: brings it back to where it stood when the world was saved, looking where
/// it looked, and in a new world to a good place to begin at.
class PlayerPosition : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(PlayerPosition, engine::Component)

  /// The next time, the player begins at the world's start.
  static void Forget(const std::string& worldId);
  static void ClearPositionFromThisWorld();

  void OnCreated() override;
  void OnGameplayStarted() override;
  void OnGameSavedFrequent() override;
  void OnMomentKept() override;

 private:
  void GoToStart();
  /// Gives the player the vehicle or the animal that a world has for whoever begins in it.
  engine::Routine GetOn(std::shared_ptr<engine::Template> ride);
  /// His place and where he looks, as it is stored.
  std::string Text() const;
  /// The node that looks up and down; none without a view.
  engine::Object* Eyes() const;
};
