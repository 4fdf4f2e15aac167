/*
 * Drives one frame at a time: it calls the registered steps of each phase, the components'
 * callbacks and the routines in a fixed order, and frees destroyed objects last. Physics runs in
 * fixed steps, fed from sinceStep, the time that has passed but isn't simulated yet. Quit and
 * Pause set flags and tell the components, and Reset takes everything back to the start.
 */
#include "engine/core/loop.h"

#include <vector>

#include "engine/core/clock.h"
#include "engine/core/clock_control.h"
#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/scene.h"

namespace engine {

namespace {
constexpr double StepSeconds = 0.02, LongestFrame = 0.25;

std::vector<std::function<void()>>& Steps(Phase phase) {
  // Created on first use, because static LoopSteps in other .cpp files register in an unspecified
  // order. Reset has to stay the last phase, as it sets the size.
  static std::vector<std::function<void()>> steps[static_cast<int>(Phase::Reset) + 1];
  return steps[static_cast<int>(phase)];
}

void RunSteps(Phase phase) {
  for (const auto& step : Steps(phase)) step();
}

double sinceStep;
bool quitting, paused;
}  // namespace

LoopStep::LoopStep(Phase phase, std::function<void()> run) {
  Steps(phase).push_back(std::move(run));
}

void LogException(const char* where) {
  std::string what;
  try {
    // Throws the current exception again to learn its type, so this must be called inside a catch
    // block.
    throw;
  } catch (const std::exception& error) {
    what = error.what();
  } catch (...) {
    what = "unknown error";
  }
  Log::Write(LogLevel::Exception, *where ? Join(where, ": ", what) : what);
}

void Loop::Frame(double seconds) {
  Scenes::FinishLoading();
  Clock::Control::BeginFrame(seconds);
  RunSteps(Phase::Input);
  RunSteps(Phase::Pointer);

  // After a very long frame, physics simulates only LongestFrame seconds and skips the rest,
  // because catching up would make the next frame long, too.
  if (Clock::Scale() > 0) sinceStep += std::min(seconds, LongestFrame);
  float frameDelta = Clock::Delta();
  // Leftover time waits for later frames: 0.05 seconds run two steps and leave 0.01. The small
  // tolerance lets a step run when rounding leaves the sum just below 0.02. The scale is read
  // again because a step may stop the clock.
  for (; sinceStep >= StepSeconds - 1e-9 && Clock::Scale() > 0; sinceStep -= StepSeconds) {
    RunSteps(Phase::BeforeStep);
    Clock::Control::UseDelta(Clock::PhysicsDelta());
    Lifecycle::Call(Type::PhysicsStep);
    RunSteps(Phase::Physics);
    Lifecycle::ResumeStepRoutines();
  }
  Clock::Control::UseDelta(frameDelta);
  RunSteps(Phase::AfterSteps);

  Lifecycle::Call(Type::Frame);
  Lifecycle::ResumeDueRoutines();
  RunSteps(Phase::Animation);
  Lifecycle::Call(Type::LateFrame);
  Lifecycle::Call(Type::Gui);
  RunSteps(Phase::Layout);
  RunSteps(Phase::Sound);
  RunSteps(Phase::Draw);
  Lifecycle::ResumeEndOfFrameRoutines();
  RunSteps(Phase::Show);
  Lifecycle::RemoveDestroyed();
}

float Loop::SinceStep() { return Clamp01(static_cast<float>(sinceStep / StepSeconds)); }

void Loop::Run(double seconds, double frame) {
  for (double past = 0; past < seconds - 1e-9; past += frame) Frame(frame);
}

void Loop::Quit() {
  if (quitting) return;
  // Set first, so that an OnQuit which calls Quit again doesn't start a second round.
  quitting = true;
  Lifecycle::ForAll(
      [](Component& c) { Guarded([&] { c.OnQuit(); }, c.GetType().fullName.c_str()); });
}
void Loop::Close() {
  if (!mayClose || mayClose()) Quit();
}
bool Loop::Quitting() { return quitting; }

void Loop::Pause(bool pause) {
  paused = pause;
  RunSteps(Phase::Pause);
  Lifecycle::ForAll(
      [=](Component& c) { Guarded([&] { c.OnPause(pause); }, c.GetType().fullName.c_str()); });
}
bool Loop::Paused() { return paused; }

void Loop::Reset() {
  Scenes::UnloadAll();
  Lifecycle::RemoveDestroyed();
  Lifecycle::ForgetRoutines();
  RunSteps(Phase::Reset);
  do Lifecycle::RemoveDestroyed();
  while (Resources::ReleaseUnused());
  Clock::Control::Reset();
  sinceStep = 0;
  quitting = paused = false;
  mayClose = nullptr;
}

}  // namespace engine
