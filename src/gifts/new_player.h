#pragma once

#include "common/scene/player_session.h"
#include "framework/managers/total_playtime_manager.h"

/// The game is played for the first time.
inline bool IsFirstRun() { return Common::Utils::PlayerSession::GetSessionNo() <= 1; }

/// In the very first minutes there is enough to look at: gifts can wait. Who only looked at the
/// title before hasn't had them yet.
inline bool IsNewPlayer() {
  constexpr int Minutes = 3;
  return Common::Managers::TotalPlaytimeManager::GetTotalPlaytime() < Minutes * 60;
}
