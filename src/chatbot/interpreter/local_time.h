#pragma once

#include <ctime>
#include <string>

#include "engine/core/clock.h"

namespace Verbolt {

/// The date and time on the player's clock, in a format of std::strftime.
inline std::string LocalTime(const char* format) {
  const double now = engine::Clock::UtcNow();
  const std::time_t local = std::time_t(now) + engine::Clock::LocalOffset(now);
  char text[64];
  return {text, std::strftime(text, sizeof text, format, std::gmtime(&local))};
}

}  // namespace Verbolt
