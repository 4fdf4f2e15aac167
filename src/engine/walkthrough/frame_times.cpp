// The test-script command `measure`. Each frame is timed until the GPU has finished it.
#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/values.h"
#include "engine/graphics/gpu.h"
#include "engine/walkthrough/command.h"

namespace engine {

namespace {
using Steady = std::chrono::steady_clock;

std::vector<double> milliseconds;  // the duration of each frame since the last measurement
std::vector<double> mainThreadMs;  // the processor time of the main thread in each of these frames
double lastMainThreadTime;
double processStart;  // the processor time of all threads when the measurement began
Gpu::Drawn drawnBefore;
Steady::time_point last;
bool timing = false;

/// The processor time that the calling thread has used, in milliseconds; with
/// CLOCK_PROCESS_CPUTIME_ID that of all threads, which includes software rendering.
double CpuTime(clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
  timespec now;
  clock_gettime(clock, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

void Begin() {
  milliseconds.clear();
  mainThreadMs.clear();
  timing = true;
  glFinish();
  last = Steady::now();
  lastMainThreadTime = CpuTime();
  processStart = CpuTime(CLOCK_PROCESS_CPUTIME_ID);
  drawnBefore = Gpu::drawn;
}

const LoopStep note(Phase::Show, [] {
  if (!timing) return;
  glFinish();
  auto now = Steady::now();
  milliseconds.push_back(std::chrono::duration<double, std::milli>(now - last).count());
  last = now;
  const double cpuTime = CpuTime();
  mainThreadMs.push_back(cpuTime - std::exchange(lastMainThreadTime, cpuTime));
});
const LoopStep forget(Phase::Reset, [] { timing = false; });

/// Reads an entry of /proc/self/status, such as "VmRSS:", in megabytes.
int MemoryMegabytes(const std::string& entry) {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (int kilobytes; word == entry && status >> kilobytes) return kilobytes / 1024;
  return 0;
}

/// Returns the time that the given fraction of the frames did not exceed.
double Percentile(std::vector<double>& times, double fraction) {
  std::ranges::sort(times);
  return times[std::size_t(fraction * double(times.size() - 1))];
}

std::string Report() {
  if (milliseconds.empty()) return "no frames";
  auto ms = [](std::vector<double>& times, double fraction) {
    return PrintNumber(std::round(Percentile(times, fraction) * 10) / 10) + " ms";
  };
  const auto frames = std::int64_t(milliseconds.size());
  const double all = (CpuTime(CLOCK_PROCESS_CPUTIME_ID) - processStart) / double(frames);
  return Join(std::lround(1000 / Percentile(milliseconds, 0.5)), " frames a second (median ",
              ms(milliseconds, 0.5), ", 99 % within ", ms(milliseconds, 0.99), ", slowest ",
              ms(milliseconds, 1), "; of the main thread's own time ", ms(mainThreadMs, 0.5), ", ",
              ms(mainThreadMs, 0.99), ", ", ms(mainThreadMs, 1), "; of all threads ",
              PrintNumber(std::round(all * 10) / 10), " ms a frame), ",
              (Gpu::drawn.triangles - drawnBefore.triangles) / frames, " triangles in ",
              (Gpu::drawn.calls - drawnBefore.calls) / frames, " calls, memory ",
              MemoryMegabytes("VmRSS:"), " MB, at most ", MemoryMegabytes("VmHWM:"), " MB");
}

const Command measure(
    "measure", "SECONDS of play, or nothing: all frames since the last question. Speed and memory",
    [](const Words& words) {
      if (words.Count() > 0) {
        Begin();
        RunCommand("wait " + words[0]);
      }
      std::string report = Report();
      Begin();
      return report;
    });
}  // namespace

}  // namespace engine
