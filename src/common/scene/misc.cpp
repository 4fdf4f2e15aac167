/*
 * Converts clock readings to dates and names to keys, without keeping any state.
 */
#include "common/scene/misc.h"

#include <algorithm>
#include <limits>

#include "engine/core/utf.h"

namespace Common::Utils::Misc {

std::int32_t GetTimeStamp() {
  constexpr double Last = std::numeric_limits<std::int32_t>::max();
  // Seconds beyond the 32-bit range, reached in 2038, stay at the largest value.
  return static_cast<std::int32_t>(std::min(engine::Clock::UtcNow(), Last));
}

std::tm UnixTimeStampToDateTime(std::int32_t timestamp) {
  // gmtime_r applies no time zone, so the offset is added beforehand.
  std::time_t local = std::time_t(timestamp) + engine::Clock::LocalOffset(timestamp);
  std::tm date{};
  gmtime_r(&local, &date);
  return date;
}

std::string CustomNameToKey(std::string_view name) {
  std::string key;
  bool inSpace = false;
  for (unsigned char c : engine::Utf::ToLower(name)) {
    bool space = std::isspace(c);
    if (!space) key += static_cast<char>(c);
    // A run of white space gives a single point, also at either end of the name.
    if (space && !inSpace) key += '.';
    inSpace = space;
  }
  return key;
}

}  // namespace Common::Utils::Misc
