#pragma once

#include "framework/managers/game_callbacks.h"

/// Starts a world's intro cut-scene as soon as its terrain is loaded and the play screen is on top.
/// If an intro starts at night, the clock is set to the game's starting time of day.
class WorldIntro : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(WorldIntro, engine::Component)

  void OnStart() override;
  void OnGameplayStarted() override;

 private:
  engine::Routine Show() const;
  engine::RunningRoutine showing_;
};
