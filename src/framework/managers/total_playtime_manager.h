#pragma once

#include "framework/managers/manager.h"

namespace Common::Managers {

/// Counts the real time for which the game has run, over all runs, including menus and pauses.
class TotalPlaytimeManager : public Manager {
 public:
  /// The store key of the total play time, which is kept in whole seconds.
  static constexpr const char* TOTAL_PLAYTIME_PREF_KEY = "timeSinceStartup";
  float checkingFrequencyInSecs = 10;
  DESCRIBE(TotalPlaytimeManager, Manager, checkingFrequencyInSecs)

  /// The total play time of all runs, in seconds. It lags by up to `checkingFrequencyInSecs`.
  static int GetTotalPlaytime();

  void Init() override {}
  void OnStart() override;
  void OnGui() override;

 private:
  double timeSinceFirstStartup_ = 0;
  /// When the total play time was last stored, in real seconds since the game started.
  double lastCheckTime_ = 0;
};

}  // namespace Common::Managers
