#pragma once

#include "framework/managers/manager.h"

/// There is another event on each day of the week.
class DailyEventManager : public Common::Managers::Manager {
 public:
  DESCRIBE(DailyEventManager, Manager)

  /// Of the week, on the player's calendar; 0 is Sunday.
  static int currentDay();
  /// Another day's event ended since the player was last asked. True once a run at most.
  bool ShouldShowEventOver();

  /// In a game that comes with a world for each day, today's is the chosen one.
  void Init() override;

 private:
  bool shownToday_ = false;
};
