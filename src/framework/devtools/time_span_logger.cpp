/*
 * Keeps two separate stacks of start records, one for each logger. Begin pushes a record, and End
 * pops the latest one and logs the difference from now. An End without a Begin does nothing.
 */
#include "framework/devtools/time_span_logger.h"

#include <malloc.h>

#include <cmath>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/log.h"

namespace Common {

namespace {
struct Start {
  double time;         // when the measurement started, in seconds of real time
  long long heapSize;  // the memory that was in use then, in bytes
};
std::vector<Start> loggingTimesStarts, loggingGCsStarts;

long long HeapSize() {
  // `uordblks` leaves out the blocks that malloc maps directly, which are usually the large ones;
  // `hblkhd` adds them.
  struct mallinfo2 heap = mallinfo2();
  return static_cast<long long>(heap.uordblks + heap.hblkhd);
}

/// Returns the real milliseconds that have passed since `start`.
long long Since(const Start& start) {
  return std::llround((engine::Clock::SinceStart() - start.time) * 1000);
}

std::string Took(std::string_view what, long long span) {
  // For example, 125042 ms becomes "2m 5s 42ms": 125042 / 60000 is 2, 125 % 60 is 5, and the
  // remainder of 1000 is 42.
  return engine::Join(what, " took ", span / 60000, "m ", span / 1000 % 60, "s ", span % 1000,
                      "ms");
}
}  // namespace

// The heap size is left at 0, because this logger's End reads only the time.
void TimeSpanLogger::Begin() { loggingTimesStarts.push_back({engine::Clock::SinceStart(), 0}); }

void TimeSpanLogger::End(std::string_view whatWasMeasured) {
  if (loggingTimesStarts.empty()) return;
  auto span = Since(loggingTimesStarts.back());
  loggingTimesStarts.pop_back();
  // Below 1 ms, only "0ms" is logged, without the label.
  engine::Log::Info("TimeSpanLogger: ", span < 1 ? "0ms" : Took(whatWasMeasured, span));
}

void GCChangesLogger::Begin() {
  loggingGCsStarts.push_back({engine::Clock::SinceStart(), HeapSize()});
}

void GCChangesLogger::End(std::string_view whatWasMeasured) {
  if (loggingGCsStarts.empty()) return;
  Start start = loggingGCsStarts.back();
  loggingGCsStarts.pop_back();
  // The difference is negative if more memory was freed than allocated.
  auto span = Since(start), difference = HeapSize() - start.heapSize;
  // The record is already popped here, so a skipped measurement doesn't upset the nesting.
  if (span < 1) return;
  engine::Log::Warning("GCLogger: ", Took(whatWasMeasured, span));
  engine::Log::Warning("GCLogger: ", whatWasMeasured, " memory diff: ", difference, "B");
}

}  // namespace Common
