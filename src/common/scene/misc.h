#pragma once

#include <cstdint>
#include <ctime>
#include <string>
#include <string_view>

#include "engine/core/clock.h"

namespace Common::Utils {

/// Seconds on the real clock, or on the game's, which stands still in a pause.
inline double Now(bool realtime) {
  return realtime ? engine::Clock::SinceStart() : engine::Clock::Time();
}

namespace Misc {

/// Seconds since 1970 in UTC, the time stamp of stored records.
std::int32_t GetTimeStamp();
/// The date and time of day on this machine's calendar.
std::tm UnixTimeStampToDateTime(std::int32_t timestamp);

/// Small letters, with a point for each run of white space: "Pizza Oven" is "pizza.oven".
std::string CustomNameToKey(std::string_view name);

}  // namespace Misc

}  // namespace Common::Utils
