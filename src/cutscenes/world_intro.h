#pragma once

#include "framework/managers/game_callbacks.h"

/// Lets a world begin with its intro, as soon as there is land to be seen and nothing lies over it.
class WorldIntro : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(WorldIntro, engine::Component)

  void OnStart() override;
  void OnGameplayStarted() override;

 private:
  engine::Routine Show() const;
  engine::RunningRoutine showing_;
};
