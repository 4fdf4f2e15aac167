#include "quests/adventure/spoken_text.h"

#include "engine/core/clock.h"
#include "engine/sound/sound_source.h"

REGISTER_COMPONENT(SpokenText)

void SpokenText::Say(std::string words) {
  words_ = std::move(words);
  said_ = 0;
  due_ = 0;
  Show();
}

void SpokenText::Hurry() {
  said_ = words_.size();
  Show();
}

void SpokenText::OnFrame() {
  if (!Speaking()) return;
  due_ += engine::Clock::UnscaledDelta() * lettersASecond;
  if (due_ < 1) return;
  auto continues = [&] { return Speaking() && (words_[said_] & 0xC0) == 0x80; };
  for (; due_ >= 1 && Speaking(); --due_) {
    if (said_ == 0 || words_[said_ - 1] == ' ') Sound();
    do ++said_;
    while (continues());
  }
  Show();
}

void SpokenText::Show() {
  Owner().Get<engine::Text>()->text =
      Speaking() ? words_.substr(0, said_) + "<color=#00000000>" + words_.substr(said_) : words_;
}

void SpokenText::Sound() const {
  auto* voice = Owner().Get<engine::SoundSource>();
  if (!voice) return;
  voice->pitch = engine::Random::Range(0.8f, 1.25f);
  voice->Play();
}
