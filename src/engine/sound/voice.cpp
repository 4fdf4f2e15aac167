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
constexpr int DeviceSources = 32;
/// A sound that is heard this many seconds late, since it had to be decoded, still begins with
/// its beginning.
constexpr double LateStart = 0.3;
/// A device may lag this many seconds behind the time before its source is started anew.
constexpr double LongestLag = 1;

int sourcesOn;  // this device
std::vector<ALuint> freeSources;

// The sounds' clock: real time without the time in which everything was paused.
bool allPaused;
double pausedAt, pausedFor;

double Now() { return (allPaused ? pausedAt : Clock::SinceStart()) - pausedFor; }

bool DeviceIsThere() { return sourcesOn && sourcesOn == SoundDevice::Current(); }

void PanSource(ALuint source, int channels, float pan) {
  if (channels == 1) {
    float x = pan / (2 - std::abs(pan));  // half-way to a side is 8 dB louder there
    alSource3f(source, AL_POSITION, x, 0, -std::sqrt(1 - x * x));
    return;
  }
  // The two channels stand on the left and right, and move together to the side.
  constexpr float Side = 30 * M_PI / 180;
  float left = Side * (1 - 2 * std::max(pan, 0.0f)), right = -Side * (1 + 2 * std::min(pan, 0.0f));
  const float angles[] = {left, right};
  alSourcefv(source, AL_STEREO_ANGLES, angles);
}
}  // namespace

void Voice::StartAt(double seconds) {
  Hush();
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
  double past = RunningTime() - sound->Length();
  if (Loops() || past < 0) return false;
  // A device that is late gets a moment to finish.
  ALint state = AL_STOPPED;
  if (Heard() && past < 0.25) alGetSourcei(deviceSource_, AL_SOURCE_STATE, &state);
  return state != AL_PLAYING;
}

void Voice::Settle() {
  double seconds = Now() - since_, speed = Speed();
  time_ = Time();
  since_ += seconds;
  if (!Heard() || Clock::Stepped()) return;

  ALint state;
  ALdouble offsetAndLatency[2];
  alGetSourcei(deviceSource_, AL_SOURCE_STATE, &state);
  alGetSourcedvSOFT(deviceSource_, AL_SEC_OFFSET_LATENCY_SOFT, offsetAndLatency);
  if (state != AL_PLAYING) return;
  double mixed = offsetAndLatency[0] - time_;
  if (Loops()) mixed = std::remainder(mixed, sound->Length());
  if (std::abs(mixed) > LongestLag) return Hush();  // it hung; starts again where the time is now
  double heard = mixed - offsetAndLatency[1] * speed;
  time_ += (std::abs(heard) < 0.04 ? heard : std::copysign(0.5, heard)) * seconds * speed;
}

float Voice::Gain() const {
  if (allPaused || !source || source->mute || Speed() <= 0) return 0;
  const auto& mixer = Mixer::InUse();
  return std::clamp(source->volume, 0.0f, 1.0f) * volume * Listener::Volume() *
         (mixer ? mixer->Gain(source->group) : 1);
}

bool Voice::Heard() const { return deviceSource_ && DeviceIsThere(); }

void Voice::Speak(unsigned buffer) {
  bool starts = !deviceSource_;
  if (starts) {
    deviceSource_ = freeSources.back();
    freeSources.pop_back();
    told_ = {};
    alSourcei(deviceSource_, AL_BUFFER, static_cast<ALint>(buffer));
  }
  Settings now{Gain(), std::clamp(source->pan, -1.0f, 1.0f), static_cast<float>(Speed()), Loops()};
  if (now != told_) {
    alSourcef(deviceSource_, AL_GAIN, now.gain);
    alSourcef(deviceSource_, AL_PITCH, now.pitch);
    alSourcei(deviceSource_, AL_LOOPING, now.loop);
    PanSource(deviceSource_, sound->Channels(), now.pan);
    told_ = now;
  }
  if (starts) {
    double late = Time() - startedAt_;
    double offset = late > 0 && late < LateStart ? startedAt_ : Time();
    alSourcef(deviceSource_, AL_SEC_OFFSET, static_cast<ALfloat>(offset));
    alSourcePlay(deviceSource_);
  }
}

void Voice::Hush() {
  if (Heard()) {
    alSourceStop(deviceSource_);
    alSourcei(deviceSource_, AL_BUFFER, 0);
    freeSources.push_back(deviceSource_);
  }
  deviceSource_ = 0;
}

namespace {
void UseNewDevice() {
  for (auto& voice : voices) voice.Hush();
  sourcesOn = SoundDevice::Current();
  freeSources.clear();
  if (!sourcesOn) return;
  freeSources.resize(DeviceSources);
  alGenSources(DeviceSources, freeSources.data());
  for (ALuint source : freeSources) {
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(source, AL_ROLLOFF_FACTOR, 0);
  }
}

/// The loudest voices speak, as many as the device has sources.
void LetVoicesSpeak() {
  SoundDevice::Watch();
  if (sourcesOn != SoundDevice::Current()) UseNewDevice();
  if (!sourcesOn) return;

  struct Speaker {
    float loudness;
    Voice* voice;
    unsigned buffer;
  };
  static std::vector<Speaker> speakers;
  speakers.clear();
  for (auto& voice : voices) {
    unsigned buffer = voice.sound->Buffer();
    float gain = voice.Gain();
    if (buffer && gain > 0)  // one that speaks is not cut off by one just as loud
      speakers.push_back({voice.Heard() ? gain * 1.2f : gain, &voice, buffer});
    else
      voice.Hush();
  }
  if (speakers.size() > DeviceSources) {
    std::nth_element(speakers.begin(), speakers.begin() + DeviceSources, speakers.end(),
                     [](auto& a, auto& b) { return a.loudness > b.loudness; });
    for (auto i = speakers.begin() + DeviceSources; i != speakers.end(); ++i) i->voice->Hush();
    speakers.resize(DeviceSources);
  }
  for (const auto& speaker : speakers) speaker.voice->Speak(speaker.buffer);
}

LoopStep input(Phase::Input, [] {
  std::erase_if(voices, [](Voice& voice) {
    if (!voice.Ended()) return false;
    voice.Hush();
    return true;
  });
  for (auto& voice : voices) voice.Settle();
});
LoopStep sound(Phase::Sound, LetVoicesSpeak);
LoopStep pause(Phase::Pause, [] {
  if (allPaused == Loop::Paused()) return;
  if (allPaused)
    pausedFor += Clock::SinceStart() - pausedAt;
  else
    pausedAt = Clock::SinceStart();
  allPaused = Loop::Paused();
  LetVoicesSpeak();
});
LoopStep resetVoices(Phase::Reset, [] {  // the device goes as well
  voices.clear();
  freeSources.clear();
  sourcesOn = 0;
  allPaused = false;
  pausedFor = 0;
});
}  // namespace

}  // namespace engine
