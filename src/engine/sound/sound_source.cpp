/*
 * Controls playback by editing the shared list of voices. A source remembers only where its next
 * start should be; the rest it finds by searching the list for voices that point back to it. A
 * voice added or moved here gets its device source later, when the voices are updated, provided
 * its buffer is ready and it is loud enough.
 */
#include "engine/sound/sound_source.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/sound/mixer.h"
#include "engine/sound/voice.h"

namespace engine {

REGISTER_COMPONENT(SoundSource)

namespace {
/// Returns the voice that plays the source's clip, or null. One-shot sounds don't count.
Voice* ClipVoiceOf(const SoundSource& source) {
  // The result points into the vector, so it is valid only until a voice is added or erased.
  for (auto& voice : voices)
    if (!voice.oneShot && voice.source == &source && !voice.Ended()) return &voice;
  return nullptr;
}

/// Stops the voices for which `condition` returns true.
template <class Condition>
void StopIf(const Condition& condition) {
  std::erase_if(voices, [&](Voice& voice) {
    if (!condition(voice)) return false;
    // Returns the device source to the free list while the voice still knows which one it has.
    voice.ReleaseSource();
    return true;
  });
}

void Start(std::shared_ptr<Sound> sound, SoundSource& source, bool oneShot, float volume,
           double at) {
  if (!sound || !source.Enabled() || !source.Owner().Active()) return;
  const auto& mixer = Mixer::InUse();
  // An unknown group only causes a warning: the sound still plays, with the levels of the master
  // group.
  if (mixer && !source.group.empty() && !mixer->HasGroup(source.group))
    Log::Warning("The mixer has no group \"", source.group, "\"");
  voices.emplace_back(std::move(sound), source, oneShot, volume).StartAt(at);
}
}  // namespace

void SoundSource::Play() {
  Voice* playing = ClipVoiceOf(*this);
  // If `clip` was changed during the pause, this doesn't resume but starts the new clip.
  if (playing && playing->paused && playing->sound == clip) return Unpause();
  StopIf([this](Voice& voice) { return !voice.oneShot && voice.source.Get() == this; });
  // The stored position is used up even if `Start` refuses because the source is disabled.
  Start(clip, *this, false, 1, std::exchange(startAt_, 0));
}

void SoundSource::Stop() {
  StopIf([this](Voice& voice) { return voice.source.Get() == this; });
  startAt_ = 0;
}

void SoundSource::Pause() {
  for (auto& voice : voices) {
    if (voice.source.Get() != this || voice.paused) continue;
    // Read the time before setting the flag, because a paused voice has speed 0. With 2 s at the
    // last sync and 0.1 s since then, it gives 2.1 now but 2 afterwards.
    double at = voice.Time();
    voice.paused = true;
    voice.StartAt(at);
  }
}

void SoundSource::Unpause() {
  for (auto& voice : voices) {
    if (voice.source.Get() != this || !voice.paused) continue;
    // Here too the time comes first, or the time since the last sync would count as played.
    double at = voice.Time();
    voice.paused = false;
    voice.StartAt(at);
  }
}

bool SoundSource::IsPlaying() const {
  return std::any_of(voices.begin(), voices.end(), [this](const Voice& voice) {
    return voice.source.Get() == this && !voice.Ended();
  });
}

double SoundSource::Time() const {
  Voice* playing = ClipVoiceOf(*this);
  return playing ? playing->Time() : startAt_;
}

void SoundSource::SetTime(double seconds) {
  if (Voice* playing = ClipVoiceOf(*this))
    playing->StartAt(seconds);
  else
    startAt_ = seconds;
}

void SoundSource::PlayOneShot(std::shared_ptr<Sound> sound, float volume) {
  Start(std::move(sound), *this, true, volume, 0);
}

void SoundSource::OnEnabled() {
  if (playWhenEnabled && !IsPlaying()) Play();
}
void SoundSource::OnDisabled() { Stop(); }

}  // namespace engine
