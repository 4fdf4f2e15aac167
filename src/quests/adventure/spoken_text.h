#pragma once

#include "engine/canvas/text.h"

/// Lets the words of the Text beside it come letter by letter, in real time. They have their final
/// places from the beginning. A SoundSource beside it is the voice: it sounds once for each word.
class SpokenText : public engine::Component {
 public:
  float lettersASecond = 42;
  DESCRIBE(SpokenText, engine::Component, lettersASecond)

  void Say(std::string words);
  /// All the rest at once.
  void Hurry();
  bool Speaking() const { return said_ < words_.size(); }

  void OnFrame() override;

 private:
  void Show();
  void Sound() const;

  std::string words_;
  std::size_t said_ = 0;  // bytes, always whole letters
  float due_ = 0;         // letters that should have come, and didn't yet
};
