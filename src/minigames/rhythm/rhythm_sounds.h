#pragma once

#include "framework/audio/clips_manager.h"
#include "framework/audio/sound.h"

/// Plays a sound on the music mixer, pitched by the beat type. Beat type 0 leaves the pitch as it
/// is.
inline void PlayOnBeat(std::shared_ptr<engine::Sound> clip, int beatType = 0, float volume = 1) {
  Common::Managers::Audio::Sound sound{.clip = std::move(clip),
                                       .mixerGroup = "Music",
                                       .volume = volume,
                                       .pitch = beatType > 0 ? 0.85f + 0.1f * float(beatType) : 1};
  sound.Play();
}
inline void PlayOnBeat(Gameplay::Audio::GameSound sound, int beatType = 0, float volume = 1) {
  using Common::Managers::Manager, Gameplay::Audio::ClipsManager;
  PlayOnBeat(Manager::Get<ClipsManager>().GetClipFor(sound), beatType, volume);
}
