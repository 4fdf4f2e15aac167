#pragma once

#include <cstdint>
#include <ctime>
#include <string>
#include <string_view>

#include "engine/core/clock.h"
#include "engine/core/describe.h"
#include "engine/core/math.h"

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

// Of described enumerations that are numbered from 0
/// The value after this one; after the last comes the first.
template <engine::DescribedEnum E>
constexpr E IncrementEnum(E value) {
  return static_cast<E>((static_cast<int>(value) + 1) % std::ssize(NamedValues(value)));
}
/// Divides 0..1 evenly among the values.
template <engine::DescribedEnum E>
E ToEnum(float fraction) {
  auto count = static_cast<int>(std::ssize(NamedValues(E())));
  return static_cast<E>(
      std::min(static_cast<int>(engine::Clamp01(fraction) * static_cast<float>(count)), count - 1));
}

}  // namespace Misc

}  // namespace Common::Utils
