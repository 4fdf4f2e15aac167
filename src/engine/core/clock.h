// The clocks of the game: game time, real time and the calendar. Game code takes all
// times from here.
#pragma once

#include <cstdint>

namespace engine::Clock {

/// Game time in seconds. It follows the time scale, and so it stands still while the game is
/// paused.
double Time();
/// Game seconds since the last frame; inside a physics step, the length of that step.
float Delta();
double UnscaledTime();
float UnscaledDelta();
/// Real seconds since the game started; it advances within a frame, too. After UseSteppedTime it
/// equals UnscaledTime.
double SinceStart();
std::int64_t FrameCount();

/// The time scale. At 0 there are no physics steps, and waits in game time don't end.
float Scale();
void SetScale(float scale);
/// Length of one physics step in game seconds: 0.02 x scale, so that 50 run in a real second.
float PhysicsDelta();

/// Seconds since 1970, in UTC.
double UtcNow();
/// The seconds that local time is ahead of UTC at the moment `utc`; 0 after UseSteppedTime.
int LocalOffset(double utc);

/// Makes the real-time clocks follow the lengths of the frames, and starts the calendar at `utc`.
/// Tests and the walkthrough call it, so that waiting costs no time.
void UseSteppedTime(double utc = 1'750'000'000);
void UseRealTime();
bool Stepped();

}  // namespace engine::Clock
