/*
 * Reveals a text at a steady rate: Say resets the counters, OnFrame turns elapsed time into whole
 * characters, and Show rewrites the Text from shown_.
 */
#include "quests/adventure/spoken_text.h"

#include "engine/core/clock.h"
#include "engine/sound/sound_source.h"

REGISTER_COMPONENT(SpokenText)

void SpokenText::Say(std::string text) {
  text_ = std::move(text);
  shown_ = 0;
  due_ = 0;
  Show();
}

void SpokenText::Hurry() {
  shown_ = text_.size();
  Show();
}

void SpokenText::OnFrame() {
  if (!Speaking()) return;
  due_ += engine::Clock::UnscaledDelta() * lettersASecond;
  if (due_ < 1) return;
  // UTF-8 bytes of the form 10xxxxxx continue a character, so é, with two bytes, moves shown_ by
  // two but uses up one due letter.
  auto continues = [&] { return Speaking() && (text_[shown_] & 0xC0) == 0x80; };
  for (; due_ >= 1 && Speaking(); --due_) {
    if (shown_ == 0 || text_[shown_ - 1] == ' ') PlayVoice();
    do ++shown_;
    while (continues());
  }
  Show();
}

void SpokenText::Show() {
  Owner().Get<engine::Text>()->text =
      Speaking() ? text_.substr(0, shown_) + "<color=#00000000>" + text_.substr(shown_) : text_;
}

void SpokenText::PlayVoice() const {
  auto* voice = Owner().Get<engine::SoundSource>();
  if (!voice) return;
  voice->pitch = engine::Random::Range(0.8f, 1.25f);
  voice->Play();
}
