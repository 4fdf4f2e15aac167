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
/// Converts a time stamp to the local date and time.
std::tm UnixTimeStampToDateTime(std::int32_t timestamp);

/// Makes a key of a name: lower case, with a point for white space. "Pizza Oven" is "pizza.oven".
std::string CustomNameToKey(std::string_view name);

// The following functions take described enumerations that are numbered from 0.
/// The value after this one; after the last comes the first.
template <engine::DescribedEnum E>
constexpr E IncrementEnum(E value) {
  return static_cast<E>((static_cast<int>(value) + 1) % std::ssize(NamedValues(value)));
}
/// Maps a fraction from 0 to 1 evenly onto the enumeration's values.
template <engine::DescribedEnum E>
E ToEnum(float fraction) {
  auto count = static_cast<int>(std::ssize(NamedValues(E())));
  return static_cast<E>(
      std::min(static_cast<int>(engine::Clamp01(fraction) * static_cast<float>(count)), count - 1));
}

}  // namespace Misc

}  // namespace Common::Utils
