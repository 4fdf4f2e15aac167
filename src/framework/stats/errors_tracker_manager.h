#pragma once

#include <atomic>

#include "framework/managers/manager.h"

namespace Common::Managers {

/// Counts the errors and exceptions in the log, and reports their number to StatsManager.
class ErrorsTrackerManager : public Manager {
 public:
  static constexpr double TRACKS_INTERVAL = 5;  // real seconds between two reports
  DESCRIBE(ErrorsTrackerManager, Manager)

  void Init() override;
  void OnGui() override;
  void OnDestroyed() override;

 private:
  int listener_ = 0;
  std::atomic<int> errorsPendingToBeTracked_ = 0;  // errors since the last report, from any thread
  double lastTrackTime_ = 0;
};

}  // namespace Common::Managers
