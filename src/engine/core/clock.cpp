/*
 * Keeps the clocks in shared variables that BeginFrame advances and the getters read. Scaled and
 * unscaled time are summed side by side from the same frame length. Real time and UTC come from
 * the system's clocks, or from the unscaled sum while time is stepped.
 */
#include "engine/core/clock.h"

#include <chrono>
#include <ctime>

#include "engine/core/clock_control.h"

namespace engine::Clock {

namespace {
using Steady = std::chrono::steady_clock;

Steady::time_point processStart = Steady::now();
double time, unscaledTime, steppedUtc;
float delta, unscaledDelta, scale = 1;
std::int64_t frame;
bool stepped;
}  // namespace

double Time() { return time; }
float Delta() { return delta; }
double UnscaledTime() { return unscaledTime; }
float UnscaledDelta() { return unscaledDelta; }
std::int64_t FrameCount() { return frame; }
float Scale() { return scale; }
// A NaN fails the comparison too, so it becomes 0 like a negative value.
void SetScale(float value) { scale = value > 0 ? value : 0; }
float PhysicsDelta() { return 0.02f * scale; }

double SinceStart() {
  return stepped ? unscaledTime
                 : std::chrono::duration<double>(Steady::now() - processStart).count();
}

double UtcNow() {
  if (stepped) return steppedUtc + unscaledTime;
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

int LocalOffset(double utc) {
  if (stepped) return 0;
  auto seconds = static_cast<std::time_t>(utc);
  std::tm local{};
  localtime_r(&seconds, &local);
  return static_cast<int>(local.tm_gmtoff);
}

void UseSteppedTime(double utc) {
  stepped = true;
  // Takes off the time already run, so that UtcNow starts at utc: 5 seconds in, 1000 is stored as
  // 995.
  steppedUtc = utc - unscaledTime;
}
void UseRealTime() { stepped = false; }
bool Stepped() { return stepped; }

void Control::BeginFrame(double seconds) {
  ++frame;
  unscaledDelta = static_cast<float>(seconds);
  unscaledTime += seconds;
  delta = static_cast<float>(seconds * scale);
  time += seconds * scale;
}
// Leaves the summed time alone; the next BeginFrame overwrites this delta.
void Control::UseDelta(float seconds) { delta = seconds; }
void Control::Reset() {
  time = unscaledTime = 0;
  delta = unscaledDelta = 0;
  frame = 0;
  scale = 1;
  processStart = Steady::now();
}

}  // namespace engine::Clock
