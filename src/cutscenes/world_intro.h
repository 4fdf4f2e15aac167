#pragma once

#include "framework/managers/game_callbacks.h"

/// Starts a world's intro as soon as its terrain is loaded and the play screen is on top.
class WorldIntro : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(WorldIntro, engine::Component)

  void OnStart() override;
  void OnGameplayStarted() override;

 private:
  engine::Routine Show() const;
  engine::RunningRoutine showing_;
};
