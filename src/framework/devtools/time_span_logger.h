#pragma once

#include <string_view>

namespace Common {

/// Measures how long something takes, and logs it. Measurements nest: each End closes the latest
/// Begin.
struct TimeSpanLogger {
  static void Begin();
  static void End(std::string_view whatWasMeasured);
};

/// Logs, as warnings, the time and the change in heap memory from a Begin to its End. Measurements
/// nest; those that round to 0 ms aren't logged.
struct GCChangesLogger {
  static void Begin();
  static void End(std::string_view whatWasMeasured);
};

}  // namespace Common
