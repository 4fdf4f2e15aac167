// Sounds that animations trigger.
#pragma once

#include "engine/animation/controller.h"
#include "framework/audio/game_sound.h"
#include "framework/audio/sound.h"

namespace Gameplay::Audio {

/// Plays a sound when an animator enters or leaves a state:
///
///   <state name="Shoot" clip="animations/shoot">
///     <AnimatorSoundPlayer playSoundOnEnter="true" soundOnEnter="BOW_SHOOT"/>
///   </state>
class AnimatorSoundPlayer : public engine::StateBehaviour {
 public:
  bool playSoundOnEnter = false;
  GameSound soundOnEnter = GameSound::BUTTON_CLICK;
  bool playSoundOnExit = false;
  GameSound soundOnExit = GameSound::BUTTON_CLICK;
  Common::Managers::Audio::Sound soundConfig;
  DESCRIBE(AnimatorSoundPlayer, StateBehaviour, playSoundOnEnter, soundOnEnter, playSoundOnExit,
           soundOnExit, soundConfig)

  void Play(GameSound sound, const engine::Object& parent);
  void OnEnter(engine::Animator&, float) override;
  void OnExit(engine::Animator&, float) override;
};

/// Plays sounds at the events of a clip: <event at="0.4" call="Play" argument="hit_dirt"/>
class AnimationSoundPlayer : public engine::Component {
 public:
  Common::Managers::Audio::Sound soundConfig;
  DESCRIBE(AnimationSoundPlayer, engine::Component, soundConfig)
  OPERATIONS(AnimationSoundPlayer, Play)

  void Play(std::string clipName);
};

}  // namespace Gameplay::Audio
