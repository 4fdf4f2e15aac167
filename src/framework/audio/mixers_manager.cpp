/*
 * Plays sounds that have no position and controls the mixer's main volume. The Play overloads for
 * a GameSound or a file name get the clip from ClipsManager and hand it to the overload for clips,
 * which builds a Sound in the UI group. The mixer is the one set in SoundsManager and is looked up
 * anew for each use.
 */
#include "framework/audio/mixers_manager.h"

#include "framework/audio/clips_manager.h"
#include "framework/audio/sounds_manager.h"

namespace Gameplay::Audio {

REGISTER_COMPONENT(MixersManager)

using Common::Managers::SoundsManager;

namespace {
engine::Mixer& TheMixer() {
  const auto& mixer = Common::Managers::Manager::Get<SoundsManager>().mixer;
  if (!mixer) throw std::runtime_error("The sounds have no mixer");
  return *mixer;
}
}  // namespace

void MixersManager::Init() {
  // A wrong group name is reported here and not only when a sound needs the group. SoundsManager
  // must have its mixer by now, or TheMixer throws.
  for (const auto& group : {uiMixerGroup, musicMixerGroup})
    if (!TheMixer().HasGroup(group))
      throw std::runtime_error("The mixer has no group \"" + group + "\"");
}

void MixersManager::Play(GameSound sound) {
  if (Contains<ClipsManager>()) Play(Get<ClipsManager>().GetClipFor(sound));
}
void MixersManager::Play(const std::string& clipName) {
  if (Contains<ClipsManager>()) Play(Get<ClipsManager>().GetClipFor(clipName));
}
void MixersManager::Play(std::shared_ptr<engine::Sound> clip) {
  // Play is static and may run without a MixersManager, but the group name is a member of the
  // instance.
  if (!clip || !Contains<MixersManager>()) return;
  Common::Managers::Audio::Sound sound{.clip = std::move(clip),
                                       .mixerGroup = Get<MixersManager>().uiMixerGroup};
  sound.Play();
}

float MixersManager::MainVolume() const { return TheMixer().Level("mainVolume"); }
void MixersManager::SetMainVolume(float decibels) { TheMixer().SetLevel("mainVolume", decibels); }

}  // namespace Gameplay::Audio
