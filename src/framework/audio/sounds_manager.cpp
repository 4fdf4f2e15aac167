/*
 * Plays sounds on the SoundSources of its own object. PlaySound drops a request whose clip is
 * still cooling down; otherwise it sets up an idle source, or adds one if all are busy. Added
 * sources stay on the object for later sounds.
 */
#include "framework/audio/sounds_manager.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/sound/sound_source.h"

namespace Common::Managers {

REGISTER_COMPONENT(SoundsManager)

using engine::SoundSource;

void SoundsManager::Init() {
  if (!mixer) engine::Log::Error("No mixer or master mixer group set in SoundsManagerBehaviour!");
  engine::Mixer::Use(mixer);
}

void SoundsManager::PlaySound(const Audio::Sound& config) {
  if (!config.clip) return;
  const double now = engine::Clock::SinceStart();
  double& cooldownEnd = cooldownEnds_[config.clip.get()];
  // A new clip has an end time of 0 and passes. With an `interval` of 1, a start at second 10
  // blocks the clip until 11, and dropped requests don't prolong that.
  if (now < cooldownEnd) return;
  cooldownEnd = now + interval;

  auto sources = Owner().GetAll<SoundSource>();
  auto idle = std::find_if(sources.begin(), sources.end(),
                           [](const SoundSource* source) { return !source->IsPlaying(); });
  SoundSource& source = idle != sources.end() ? **idle : Owner().Add<SoundSource>();
  // A reused source still has the values of its last sound, so all of these are set anew.
  source.clip = config.clip;
  source.group = config.mixerGroup;
  source.volume = config.volume;
  source.pan = config.panStereo;
  // With `pitch` 1 and `randomizePitch` 0.2, the result lies between 0.9 and 1.1.
  source.pitch = config.pitch + engine::Random::Range(-0.5f, 0.5f) * config.randomizePitch;
  source.Play();
}

bool SoundsManager::IsPlayingClip(const std::shared_ptr<engine::Sound>& clip) const {
  auto sources = Owner().GetAll<SoundSource>();
  return std::any_of(sources.begin(), sources.end(), [&](const SoundSource* source) {
    return source->clip == clip && source->IsPlaying();
  });
}

}  // namespace Common::Managers
