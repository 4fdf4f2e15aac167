// How fast the game runs: each frame is timed until its picture is really drawn.
#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/values.h"
#include "engine/graphics/card.h"
#include "engine/walkthrough/command.h"

namespace engine {

namespace {
using Steady = std::chrono::steady_clock;

std::vector<double> milliseconds;  // of each frame since the last question
std::vector<double> ownWork;       // what the main thread itself did in it, without waiting
double lastWork;
double processBegan;  // of all threads, those that draw without a card, too
Card::Drawn drawnBefore;
Steady::time_point last;
bool timing = false;

double Worked(clockid_t who = CLOCK_THREAD_CPUTIME_ID) {
  timespec now;
  clock_gettime(who, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

void Begin() {
  milliseconds.clear();
  ownWork.clear();
  timing = true;
  glFinish();
  last = Steady::now();
  lastWork = Worked();
  processBegan = Worked(CLOCK_PROCESS_CPUTIME_ID);
  drawnBefore = Card::drawn;
}

const LoopStep note(Phase::Show, [] {
  if (!timing) return;
  glFinish();
  auto now = Steady::now();
  milliseconds.push_back(std::chrono::duration<double, std::milli>(now - last).count());
  last = now;
  const double work = Worked();
  ownWork.push_back(work - std::exchange(lastWork, work));
});
const LoopStep forget(Phase::Reset, [] { timing = false; });

/// Of this process, in megabytes; `entry` is a line of /proc/self/status.
int Memory(const std::string& entry) {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (int kilobytes; word == entry && status >> kilobytes) return kilobytes / 1024;
  return 0;
}

/// The time that this part of the frames kept within.
double Within(std::vector<double>& times, double part) {
  std::ranges::sort(times);
  return times[std::size_t(part * double(times.size() - 1))];
}

std::string Report() {
  if (milliseconds.empty()) return "no frames";
  auto ms = [](std::vector<double>& times, double part) {
    return PrintNumber(std::round(Within(times, part) * 10) / 10) + " ms";
  };
  const auto frames = std::int64_t(milliseconds.size());
  const double all = (Worked(CLOCK_PROCESS_CPUTIME_ID) - processBegan) / double(frames);
  return Join(std::lround(1000 / Within(milliseconds, 0.5)), " frames a second (median ",
              ms(milliseconds, 0.5), ", 99 % within ", ms(milliseconds, 0.99), ", slowest ",
              ms(milliseconds, 1), "; of the main thread's own time ", ms(ownWork, 0.5), ", ",
              ms(ownWork, 0.99), ", ", ms(ownWork, 1), "; of all threads ",
              PrintNumber(std::round(all * 10) / 10), " ms a frame), ",
              (Card::drawn.triangles - drawnBefore.triangles) / frames, " triangles in ",
              (Card::drawn.calls - drawnBefore.calls) / frames, " calls, memory ", Memory("VmRSS:"),
              " MB, at most ", Memory("VmHWM:"), " MB");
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
