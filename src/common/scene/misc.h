#pragma once

#include <cstdint>
#include <ctime>
#include <string>
#include <string_view>

#include "engine/core/clock.h"
#include "engine/core/describe.h"
#include "engine/core/math.h"

namespace Common::Utils {

/// The time in seconds: real time since the game started if `realtime`, else game time, which
/// stands still in a pause.
inline double Now(bool realtime) {
  return realtime ? engine::Clock::SinceStart() : engine::Clock::Time();
}

namespace Misc {

/// The current time in seconds since 1970 (UTC), as stored records use it for time stamps.
std::int32_t GetTimeStamp();
/// Converts a time stamp to the local date and time.
std::tm UnixTimeStampToDateTime(std::int32_t timestamp);

/// Makes a key of a name: lower case, with a point for white space. "Pizza Oven" is "pizza.oven".
std::string CustomNameToKey(std::string_view name);

/// The enumerator after `value`; after the last comes the first. E must be numbered from 0.
template <engine::DescribedEnum E>
constexpr E IncrementEnum(E value) {
  return static_cast<E>((static_cast<int>(value) + 1) % std::ssize(NamedValues(value)));
}
/// Maps a fraction from 0 to 1 evenly onto the values of E, which must be numbered from 0.
template <engine::DescribedEnum E>
E ToEnum(float fraction) {
  auto count = static_cast<int>(std::ssize(NamedValues(E())));
  return static_cast<E>(
      std::min(static_cast<int>(engine::Clamp01(fraction) * static_cast<float>(count)), count - 1));
}

}  // namespace Misc

}  // namespace Common::Utils
