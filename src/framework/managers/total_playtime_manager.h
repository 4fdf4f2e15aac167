#pragma once

#include "framework/managers/manager.h"

namespace Common::Managers {

/// Counts how long the game has been played, over all runs and with its pauses.
class TotalPlaytimeManager : public Manager {
 public:
  /// The store's key for the total, in whole seconds.
  static constexpr const char* TOTAL_PLAYTIME_PREF_KEY = "timeSinceStartup";
  float checkingFrequencyInSecs = 10;
  DESCRIBE(TotalPlaytimeManager, Manager, checkingFrequencyInSecs)

  /// The stored total, in seconds.
  static int GetTotalPlaytime();

  void Init() override {}
  void OnStart() override;
  void OnGui() override;

 private:
  double timeSinceFirstStartup_ = 0;
  double lastCheckTime_ = 0;  // real seconds since the start
};

}  // namespace Common::Managers
