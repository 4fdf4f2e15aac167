#pragma once

#include "economy/paid_times.h"
#include "framework/managers/manager.h"

/// The wardrobe's daily show, which has another theme on each day of the week.
class DailyEventManager : public Common::Managers::Manager {
 public:
  DESCRIBE(DailyEventManager, Manager)

  /// The day of the week on the player's calendar; 0 is Sunday.
  static int currentDay();
  /// True if the player hasn't attended today's show yet. A day that is reached by setting the
  /// clock back counts as attended.
  bool ShouldShowWardrobe();
  /// Records today as attended. Returns true if the prize for an earlier day's show is due: at most
  /// once for each calendar day, and once in a run.
  bool ShouldShowEventOver();

  /// In an edition that ships seven worlds, chooses the world of today's weekday.
  void Init() override;

 private:
  bool shownToday_ = false;
  PaidTimes daysPlayed_{"Dressup.daysPlayed", 1};
};
