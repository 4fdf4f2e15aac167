#pragma once

#include <string_view>

namespace Common {

/// Measures how long something takes, and logs it. Measurements nest: each End closes the latest
/// Begin.
struct TimeSpanLogger {
  static void Begin();
  static void End(std::string_view whatWasMeasured);
};

/// Like TimeSpanLogger, but it logs warnings, and adds the change in the memory that the game uses.
struct GCChangesLogger {
  static void Begin();
  static void End(std::string_view whatWasMeasured);
};

}  // namespace Common
