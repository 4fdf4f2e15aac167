#include "engine/sound/device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {

namespace {
/// The background thread and its queue. It is never destroyed, because static sounds may be freed
/// at the very end of the program.
struct Background {
  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::function<void()>> jobs;

  Background() {
    std::thread([this] {
      while (true) {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return !jobs.empty(); });
        auto job = std::move(jobs.front());
        jobs.pop_front();
        lock.unlock();
        job();
      }
    }).detach();
  }
};

// Devices are opened and closed only on the background thread.
ALCdevice* device;
std::atomic<int> current;  // the id of the open device
std::atomic<bool> opening;
int lastId;
/// While the sound is recorded instead of played, its sample rate in Hz; otherwise 0.
int recorderRate;

/// The seconds until the game tries again to open a sound device: after the first failure, and at
/// most.
constexpr double FirstWait = 2, MaxWait = 60;
double wait = FirstWait, nextAttempt;

void Use(ALCdevice* newDevice, std::initializer_list<ALCint> attributes) {
  device = newDevice;
  ALCcontext* context = device ? alcCreateContext(device, attributes.begin()) : nullptr;
  if (context && alcMakeContextCurrent(context)) current = ++lastId;
}

void CloseNow() {
  ALCcontext* context = alcGetCurrentContext();
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(context);
  if (device) alcCloseDevice(device);
  device = nullptr;
}

LoopStep resetDevice(Phase::Reset, [] {
  if (opening) SoundDevice::FinishBackground();
  if (current) {
    SoundDevice::Close();
    SoundDevice::FinishBackground();
  }
  nextAttempt = 0;
  wait = FirstWait;
});
}  // namespace

int SoundDevice::Current() { return current; }

void SoundDevice::Watch() {
  if (current) {
    ALCint connected = ALC_TRUE;
    if (!recorderRate) alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
    if (connected) return;
    Log::Warning("The sound device is gone");
    Close();
    nextAttempt = 0;
    wait = FirstWait;
  }
  double now = Clock::SinceStart();
  if (Clock::Stepped() || opening || now < nextAttempt) return;
  nextAttempt = now + wait;
  wait = std::min(wait * 2, MaxWait);
  opening = true;
  InBackground([] {
    // HRTF, which simulates directions for headphones, would distort the panning of the game.
    Use(alcOpenDevice(nullptr), {ALC_HRTF_SOFT, ALC_FALSE, 0});
    if (!current) CloseNow();
    opening = false;
  });
}

void SoundDevice::Close() {
  current = 0;
  recorderRate = 0;
  InBackground(CloseNow);
}

void SoundDevice::InBackground(std::function<void()> job) {
  static Background& background = *new Background;
  {
    std::lock_guard lock(background.mutex);
    background.jobs.push_back(std::move(job));
  }
  background.changed.notify_one();
}

void SoundDevice::FinishBackground() {
  std::promise<void> done;
  InBackground([&] { done.set_value(); });
  done.get_future().wait();
}

void SoundDevice::OpenRecorder(int framesPerSecond) {
  Close();
  InBackground([=] {
    Use(alcLoopbackOpenDeviceSOFT(nullptr),
        {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
         ALC_FREQUENCY, framesPerSecond, ALC_HRTF_SOFT, ALC_FALSE, 0});
  });
  FinishBackground();
  recorderRate = framesPerSecond;
}

std::vector<float> SoundDevice::Record(double seconds) {
  std::vector<float> samples(static_cast<std::size_t>(seconds * recorderRate + 0.5) * 2);
  if (current)
    alcRenderSamplesSOFT(device, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
  return samples;
}

}  // namespace engine
