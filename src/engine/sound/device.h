// The sound device: loudspeakers that may be missing, come and go. Everything slow about it runs
// in the background. Only the engine's own sound code includes this.
#pragma once

#include <functional>
#include <vector>

namespace engine::SoundDevice {

/// Number of the open device, 0 while there is none. Another device gets another number, and
/// nothing that was made on the one before (sources, buffers) exists on it.
int Current();
/// Opens a device where there is none, and notices one that went. Called every frame. While time
/// is stepped no device is opened.
void Watch();
/// Lets go of the device, as when its plug is pulled.
void Close();

/// Runs a job on the background thread, after the ones before it.
void InBackground(std::function<void()> job);
void FinishBackground();

/// In place of loudspeakers: `Record` gives the mixed sound since the last call, in stereo.
void OpenRecorder(int framesPerSecond);
std::vector<float> Record(double seconds);

}  // namespace engine::SoundDevice
