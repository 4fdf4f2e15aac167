#include "engine/sound/voice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/sound/device.h"
#include "engine/sound/mixer.h"

namespace engine {

std::vector<Voice> voices;

namespace {
constexpr int DeviceSources = 32;  // the number of voices that are audible at once
/// A sound that starts late, because it had to be decoded first, still plays from its beginning if
/// it is at most this many seconds late.
constexpr double MaxLateStart = 0.3;
/// A voice is restarted if the sound device plays it more than this many seconds too early or too
/// late.
constexpr double MaxLag = 1;

int sourcesDevice;  // the id of the device that the sources belong to
std::vector<ALuint> freeSources;

// Sounds follow real time, but stand still while the window has no focus.
bool allPaused;
double pausedAt, pausedFor;

double Now() { return (allPaused ? pausedAt : Clock::SinceStart()) - pausedFor; }

bool DeviceIsThere() { return sourcesDevice && sourcesDevice == SoundDevice::Current(); }

void PanSource(ALuint source, int channels, float pan) {
  if (channels == 1) {
    float x =
        pan / (2 - std::abs(pan));  // with a pan of 0.5, that side is 8 dB louder than the other
    alSource3f(source, AL_POSITION, x, 0, -std::sqrt(1 - x * x));
    return;
  }
  // The two channels of a stereo sound come from this angle to the left and right, in radians.
  // Panning turns both to the side.
  constexpr float Side = 30 * M_PI / 180;
  float left = Side * (1 - 2 * std::max(pan, 0.0f)), right = -Side * (1 + 2 * std::min(pan, 0.0f));
  const float angles[] = {left, right};
  alSourcefv(source, AL_STEREO_ANGLES, angles);
}
}  // namespace

void Voice::StartAt(double seconds) {
  ReleaseSource();
  time_ = startedAt_ = std::clamp(seconds, 0.0, sound->Length());
  since_ = Now();
}

double Voice::Speed() const {
  if (paused || !source) return 0;
  const auto& mixer = Mixer::InUse();
  return std::max(source->pitch, 0.0f) * (mixer ? mixer->Pitch(source->group) : 1);
}

double Voice::RunningTime() const { return time_ + (Now() - since_) * Speed(); }

double Voice::Time() const {
  double time = RunningTime(), length = sound->Length();
  return Loops() ? std::fmod(time, length) : std::min(time, length);
}

bool Voice::Ended() const {
  if (!source) return true;
  double overtime = RunningTime() - sound->Length();
  if (Loops() || overtime < 0) return false;
  // The sound should be over by now. But if the device is up to 0.25 seconds late, it may still
  // play the sound to its end.
  ALint state = AL_STOPPED;
  if (HasSource() && overtime < 0.25) alGetSourcei(deviceSource_, AL_SOURCE_STATE, &state);
  return state != AL_PLAYING;
}

void Voice::SyncWithDevice() {
  double seconds = Now() - since_, speed = Speed();
  time_ = Time();
  since_ += seconds;
  if (!HasSource() || Clock::Stepped()) return;

  ALint state;
  ALdouble offsetAndLatency[2];
  alGetSourcei(deviceSource_, AL_SOURCE_STATE, &state);
  alGetSourcedvSOFT(deviceSource_, AL_SEC_OFFSET_LATENCY_SOFT, offsetAndLatency);
  if (state != AL_PLAYING) return;
  double mixed = offsetAndLatency[0] - time_;
  if (Loops()) mixed = std::remainder(mixed, sound->Length());
  if (std::abs(mixed) > MaxLag)
    return ReleaseSource();  // UpdateVoices restarts it at the right time
  double heard = mixed - offsetAndLatency[1] * speed;
  time_ += (std::abs(heard) < 0.04 ? heard : std::copysign(0.5, heard)) * seconds * speed;
}

float Voice::Gain() const {
  if (allPaused || !source || source->mute || Speed() <= 0) return 0;
  const auto& mixer = Mixer::InUse();
  return std::clamp(source->volume, 0.0f, 1.0f) * volume * Listener::Volume() *
         (mixer ? mixer->Gain(source->group) : 1);
}

bool Voice::HasSource() const { return deviceSource_ && DeviceIsThere(); }

void Voice::PlayOnDevice(unsigned buffer) {
  bool starts = !deviceSource_;
  if (starts) {
    deviceSource_ = freeSources.back();
    freeSources.pop_back();
    applied_ = {};
    alSourcei(deviceSource_, AL_BUFFER, static_cast<ALint>(buffer));
  }
  Settings now{Gain(), std::clamp(source->pan, -1.0f, 1.0f), static_cast<float>(Speed()), Loops()};
  if (now != applied_) {
    alSourcef(deviceSource_, AL_GAIN, now.gain);
    alSourcef(deviceSource_, AL_PITCH, now.pitch);
    alSourcei(deviceSource_, AL_LOOPING, now.loop);
    PanSource(deviceSource_, sound->Channels(), now.pan);
    applied_ = now;
  }
  if (starts) {
    double late = Time() - startedAt_;
    double offset = late > 0 && late < MaxLateStart ? startedAt_ : Time();
    alSourcef(deviceSource_, AL_SEC_OFFSET, static_cast<ALfloat>(offset));
    alSourcePlay(deviceSource_);
  }
}

void Voice::ReleaseSource() {
  if (HasSource()) {
    alSourceStop(deviceSource_);
    alSourcei(deviceSource_, AL_BUFFER, 0);
    freeSources.push_back(deviceSource_);
  }
  deviceSource_ = 0;
}

namespace {
void UseNewDevice() {
  for (auto& voice : voices) voice.ReleaseSource();
  sourcesDevice = SoundDevice::Current();
  freeSources.clear();
  if (!sourcesDevice) return;
  freeSources.resize(DeviceSources);
  alGenSources(DeviceSources, freeSources.data());
  for (ALuint source : freeSources) {
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(source, AL_ROLLOFF_FACTOR, 0);
  }
}

/// Gives the sources of the device to the loudest voices, and updates them.
void UpdateVoices() {
  SoundDevice::Watch();
  if (sourcesDevice != SoundDevice::Current()) UseNewDevice();
  if (!sourcesDevice) return;

  struct Candidate {
    float loudness;
    Voice* voice;
    unsigned buffer;
  };
  static std::vector<Candidate> candidates;
  candidates.clear();
  for (auto& voice : voices) {
    unsigned buffer = voice.sound->Buffer();
    float gain = voice.Gain();
    // A voice that has a source keeps it unless another one is clearly louder.
    if (buffer && gain > 0)
      candidates.push_back({voice.HasSource() ? gain * 1.2f : gain, &voice, buffer});
    else
      voice.ReleaseSource();
  }
  if (candidates.size() > DeviceSources) {
    std::nth_element(candidates.begin(), candidates.begin() + DeviceSources, candidates.end(),
                     [](auto& a, auto& b) { return a.loudness > b.loudness; });
    for (auto i = candidates.begin() + DeviceSources; i != candidates.end(); ++i)
      i->voice->ReleaseSource();
    candidates.resize(DeviceSources);
  }
  for (const auto& candidate : candidates) candidate.voice->PlayOnDevice(candidate.buffer);
}

LoopStep input(Phase::Input, [] {
  std::erase_if(voices, [](Voice& voice) {
    if (!voice.Ended()) return false;
    voice.ReleaseSource();
    return true;
  });
  for (auto& voice : voices) voice.SyncWithDevice();
});
LoopStep sound(Phase::Sound, UpdateVoices);
LoopStep pause(Phase::Pause, [] {
  if (allPaused == Loop::Paused()) return;
  if (allPaused)
    pausedFor += Clock::SinceStart() - pausedAt;
  else
    pausedAt = Clock::SinceStart();
  allPaused = Loop::Paused();
  UpdateVoices();
});
// The OpenAL sources needn't be deleted, because the device is closed at the same time.
LoopStep resetVoices(Phase::Reset, [] {
  voices.clear();
  freeSources.clear();
  sourcesDevice = 0;
  allPaused = false;
  pausedFor = 0;
});
}  // namespace

}  // namespace engine
