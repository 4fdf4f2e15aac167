#pragma once

#include "engine/canvas/text.h"

/// A typewriter effect for the Text on its object, in real time. The layout doesn't shift while
/// letters appear. A SoundSource on the object plays once for each word.
class SpokenText : public engine::Component {
 public:
  float lettersASecond = 42;
  DESCRIBE(SpokenText, engine::Component, lettersASecond)

  void Say(std::string text);
  /// Shows the rest of the text at once.
  void Hurry();
  bool Speaking() const { return shown_ < text_.size(); }

  void OnFrame() override;

 private:
  void Show();
  void PlayVoice() const;

  std::string text_;
  std::size_t shown_ = 0;  // bytes shown so far; never splits a UTF-8 character
  float due_ = 0;  // letters that the typewriter effect should have shown by now, but hasn't
};
