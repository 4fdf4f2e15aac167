/*
 * Plays a creature's clips in the world, with a pitch that follows its size, from a routine or on
 * request.
 */
#include "mobs/voice.h"

#include "common/core/random.h"
#include "common/scene/camera_handle.h"
#include "framework/audio/sound.h"

REGISTER_COMPONENT(Voice)

void Voice::Speak() { Say(Common::Utils::Misc::Random(says)); }

void Voice::Say(const std::shared_ptr<engine::Sound>& clip) {
  using Common::Managers::Audio::Sound;
  const auto* camera = CameraHandle::Main();
  if (!clip || !camera || glm::distance(camera->Owner().Position(), Owner().Position()) > reach)
    return;
  Sound sound = Sound::InTheWorld(clip, reach);
  // At a height scale of 0.25 the pitch doubles; the lower limit stops tinier creatures from
  // sounding higher still.
  sound.pitch = pitch / std::sqrt(std::max(Owner().Scale().y, 0.25f));
  sound.randomizePitch = 0.16f;
  sound.Play(&Owner());
}

engine::Routine Voice::SpeakNowAndThen() {
  while (true) {
    co_await engine::Seconds(engine::Random::Range(pauseFrom, pauseTo));
    Speak();
  }
}
