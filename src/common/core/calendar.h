#pragma once

#include <cmath>
#include <cstdint>
#include <cstdio>
#include <string>

#include "engine/core/clock.h"

/// Today's local date, in days since 1 January 1970.
inline std::int64_t Today() {
  const double now = engine::Clock::UtcNow();
  return static_cast<std::int64_t>(std::floor((now + engine::Clock::LocalOffset(now)) / 86400));
}

/// Formats a remaining time as hours, minutes and seconds, such as "03:05:09".
inline std::string HoursMinutesAndSeconds(std::int64_t seconds) {
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", static_cast<int>(seconds / 3600),
                static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
  return text;
}
