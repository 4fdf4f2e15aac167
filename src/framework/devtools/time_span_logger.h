#pragma once

#include <string_view>

namespace Common {

/// Measures how long something takes, and logs it. Measurements nest: each End closes the latest
/// Begin.
struct TimeSpanLogger {
  static void Begin();
  static void End(std::string_view whatWasMeasured);
};

/// The same with warnings, and with what it did to the memory that the game has in use.
struct GCChangesLogger {
  static void Begin();
  static void End(std::string_view whatWasMeasured);
};

}  // namespace Common
