/*
 * Looks up clips in ClipsManager and plays them through the component's `soundConfig`, whose
 * `clip` is replaced each time, so a clip set there in a template has no effect.
 */
#include "framework/audio/animation_sounds.h"

#include "engine/animation/animator.h"
#include "framework/audio/clips_manager.h"

namespace Gameplay::Audio {

REGISTER_COMPONENT(AnimatorSoundPlayer)
REGISTER_COMPONENT(AnimationSoundPlayer)

using Common::Managers::Manager;

void AnimatorSoundPlayer::Play(GameSound sound, const engine::Object& parent) {
  soundConfig.clip = Manager::Get<ClipsManager>().GetClipFor(sound);
  // The animator's object serves as the sound's place, so POSITION settings in `soundConfig` take
  // effect.
  soundConfig.Play(&parent);
}

void AnimatorSoundPlayer::OnEnter(engine::Animator& animator, float) {
  if (playSoundOnEnter) Play(soundOnEnter, animator.Owner());
}

void AnimatorSoundPlayer::OnExit(engine::Animator& animator, float) {
  if (playSoundOnExit) Play(soundOnExit, animator.Owner());
}

void AnimationSoundPlayer::Play(std::string clipName) {
  soundConfig.clip = Manager::Get<ClipsManager>().GetClipFor(clipName);
  // Without a parent, volume and pan stay as configured, even if they are set to POSITION.
  soundConfig.Play();
}

}  // namespace Gameplay::Audio
