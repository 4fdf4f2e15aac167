#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <string>

#include "engine/core/clock.h"

/// The day on the player's calendar, counted from the first one of 1970.
inline std::int64_t Today() {
  const double now = engine::Clock::UtcNow();
  return static_cast<std::int64_t>(std::floor((now + engine::Clock::LocalOffset(now)) / 86400));
}

/// The time that is left of a wait, such as "03:05". Empty once it is over.
inline std::string HoursAndMinutes(std::int64_t seconds) {
  if (seconds <= 0) return {};
  const auto minutes = std::max<std::int64_t>(seconds / 60, 1);
  char words[32];
  std::snprintf(words, sizeof words, "%02d:%02d", static_cast<int>(minutes / 60),
                static_cast<int>(minutes % 60));
  return words;
}
