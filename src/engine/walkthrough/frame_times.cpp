// How fast the game runs: each frame is timed until its picture is really drawn.
#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/values.h"
#include "engine/walkthrough/command.h"

namespace engine {

namespace {
using Steady = std::chrono::steady_clock;

std::vector<double> milliseconds;  // of each frame since the last question
Steady::time_point last;
bool timing = false;

void Begin() {
  milliseconds.clear();
  timing = true;
  glFinish();
  last = Steady::now();
}

const LoopStep note(Phase::Show, [] {
  if (!timing) return;
  glFinish();
  auto now = Steady::now();
  milliseconds.push_back(std::chrono::duration<double, std::milli>(now - last).count());
  last = now;
});
const LoopStep forget(Phase::Reset, [] { timing = false; });

/// Of this process, in megabytes; `entry` is a line of /proc/self/status.
int Memory(const std::string& entry) {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (int kilobytes; word == entry && status >> kilobytes) return kilobytes / 1024;
  return 0;
}

std::string Report() {
  if (milliseconds.empty()) return "no frames";
  std::ranges::sort(milliseconds);
  auto at = [](double part) {
    return milliseconds[std::size_t(part * double(milliseconds.size() - 1))];
  };
  auto ms = [&](double part) { return PrintNumber(std::round(at(part) * 10) / 10) + " ms"; };
  return Join(std::lround(1000 / at(0.5)), " frames a second (median ", ms(0.5), ", 99 % within ",
              ms(0.99), ", slowest ", ms(1), "), memory ", Memory("VmRSS:"), " MB, at most ",
              Memory("VmHWM:"), " MB");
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
