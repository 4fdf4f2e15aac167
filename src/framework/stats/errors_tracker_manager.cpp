/*
 * Counts error and exception messages through a log listener, and from OnGui passes the total to
 * StatsManager at most once every five seconds, skipping a total of zero.
 */
#include "framework/stats/errors_tracker_manager.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "framework/stats/stats_manager.h"

namespace Common::Managers {

REGISTER_COMPONENT(ErrorsTrackerManager)

void ErrorsTrackerManager::Init() {
  listener_ = engine::Log::Listen([this](engine::LogLevel level, const std::string&) {
    if (level == engine::LogLevel::Error || level == engine::LogLevel::Exception)
      ++errorsPendingToBeTracked_;
  });
}

// The listener captures this, so it must not outlive the object.
void ErrorsTrackerManager::OnDestroyed() { engine::Log::StopListening(listener_); }

void ErrorsTrackerManager::OnGui() {
  double now = engine::Clock::SinceStart();
  if (now <= lastTrackTime_ + TRACKS_INTERVAL) return;
  lastTrackTime_ = now;
  // Reading and clearing in one atomic step loses no error that is logged meanwhile.
  if (int count = errorsPendingToBeTracked_.exchange(0)) Get<StatsManager>().ErrorsOccurred(count);
}

}  // namespace Common::Managers
