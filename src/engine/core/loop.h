// The game loop. A frame runs in this order:
//
//   input -> physics steps -> frame calls -> routines that are due -> animation -> late calls
//   -> GUI pass -> layout -> sound -> drawing -> end-of-frame routines -> the picture is shown
//   -> removal of what was destroyed
//
// A part of the engine takes its place with a LoopStep in its own .cpp; the components of the
// game use their On... calls instead.
#pragma once

#include <functional>
#include <string>

namespace engine {

enum class Phase {
  Input,    // devices are read
  Pointer,  // touch and mouse events are sent to the UI
  // BeforeStep and Physics run once for each physics step, before and after OnPhysicsStep.
  BeforeStep,
  Physics,
  AfterSteps,  // every frame, when its physics steps are done
  Animation,
  Layout,
  Draw,
  Show,
  Sound,
  Pause,  // when Loop::Pause is called, not every frame
  Reset,  // everything is torn down: between two tests, and at the end
};

struct LoopStep {
  LoopStep(Phase phase, std::function<void()> run);
};

namespace Loop {
/// Runs one frame that lasts `seconds` of real time.
void Frame(double seconds);
/// Runs frames of `frame` seconds each until `seconds` have been simulated, without waiting.
void Run(double seconds, double frame = 1.0 / 60);

/// The fraction of the time from the last physics step to the next that has passed, 0..1.
float SinceStep();

/// Asks the game to end: OnQuit runs, then the loop stops.
void Quit();
/// Ends the game because the player closed the window or pressed "Quit". It stays open if
/// `mayClose` returns false, for example to warn first that nothing can be saved.
void Close();
inline std::function<bool()> mayClose;  // dropped by Reset
bool Quitting();
/// Tells the engine and all components (OnPause) that the window has lost (true) or regained the
/// focus. It doesn't stop the clock or the frames.
void Pause(bool paused);
bool Paused();

/// Removes all objects, scenes and routines and starts the clocks anew.
void Reset();
}  // namespace Loop

/// Runs `call`. If it throws, this logs the exception with `where` and returns false.
template <class Call>
bool Guarded(const Call& call, const char* where = "");
void LogException(const char* where);

template <class Call>
bool Guarded(const Call& call, const char* where) {
  try {
    call();
    return true;
  } catch (...) {
    LogException(where);
    return false;
  }
}

}  // namespace engine
