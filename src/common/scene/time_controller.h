#pragma once

#include "engine/core/object.h"

/// Sums up how long the player has been in the world, over all runs and without the pauses.
class TimeController : public engine::Component {
 public:
  /// The store's key for the sum in whole seconds. It is written about once a second.
  static constexpr const char* GAMEPLAY_TIME_PREF_KEY = "scaledTimeStartup";
  static constexpr double checkingFrequencyInSecs = 1;
  DESCRIBE(TimeController, engine::Component)

  void OnStart() override;
  void OnFrame() override;

 private:
  double gameplayTime_ = 0;
  /// When the play time was last saved, in real seconds since the game started.
  double lastCheckTime_ = 0;
};
