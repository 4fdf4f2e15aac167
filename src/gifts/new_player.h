#pragma once

#include "common/scene/player_session.h"
#include "framework/managers/total_playtime_manager.h"

/// True during the very first run of the game.
inline bool IsFirstRun() { return Common::Utils::PlayerSession::GetSessionNo() <= 1; }

/// True during the first three minutes of total play time, in which no gifts are offered.
inline bool IsNewPlayer() {
  constexpr int Minutes = 3;
  return Common::Managers::TotalPlaytimeManager::GetTotalPlaytime() < Minutes * 60;
}
