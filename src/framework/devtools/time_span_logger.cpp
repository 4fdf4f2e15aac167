#include "framework/devtools/time_span_logger.h"

#include <cmath>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/log.h"

namespace Common {

namespace {
std::vector<double> loggingStarts;  // real seconds
}

void TimeSpanLogger::Begin() { loggingStarts.push_back(engine::Clock::SinceStart()); }

void TimeSpanLogger::End(std::string_view whatWasMeasured) {
  if (loggingStarts.empty()) return;
  auto span = std::llround((engine::Clock::SinceStart() - loggingStarts.back()) * 1000);
  loggingStarts.pop_back();
  if (span < 1) return engine::Log::Info("TimeSpanLogger: 0ms");
  engine::Log::Info("TimeSpanLogger: ", whatWasMeasured, " took ", span / 60000, "m ",
                    span / 1000 % 60, "s ", span % 1000, "ms");
}

}  // namespace Common
