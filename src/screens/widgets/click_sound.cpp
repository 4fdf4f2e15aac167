// Plays a click sound when a finger or the mouse presses a button or toggle. Keys make no such
// sound.
#include "engine/canvas/button.h"
#include "engine/canvas/toggle.h"
#include "framework/audio/mixers_manager.h"

namespace {

using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;

void Click(engine::Object& pressed) {
  auto* control = pressed.Get<engine::Control>();
  bool clicks = pressed.Get<engine::Button>() || pressed.Get<engine::Toggle>();
  if (clicks && control->Usable()) MixersManager::Play(GameSound::BUTTON_CLICK);
}

const bool listens = (engine::Pointers::Clicking.Add(Click), true);

}  // namespace
