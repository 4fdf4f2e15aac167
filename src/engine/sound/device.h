// The audio output device, which may be missing or be plugged in and out during play. Slow
// operations run on a background thread. Only the engine's sound code includes this header.
#pragma once

#include <functional>
#include <vector>

namespace engine::SoundDevice {

/// The id of the open audio device; 0 while there is none. Each newly opened device gets a new id,
/// and the sources and buffers of the previous one are invalid on it.
int Current();
/// Called in every frame: notices when the audio device was unplugged, and tries now and then to
/// open one while there is none. No device is opened while the clock is stepped, as in tests.
void Watch();
/// Closes the audio device, as if it had been unplugged.
void Close();

/// Queues a job for the background thread. Jobs run in order.
void InBackground(std::function<void()> job);
void FinishBackground();

/// Opens an audio device that records instead of playing. `Record` then returns its next seconds of
/// mixed stereo sound.
void OpenRecorder(int framesPerSecond);
std::vector<float> Record(double seconds);

}  // namespace engine::SoundDevice
