#pragma once

#include <memory>
#include <vector>

#include "engine/core/object.h"
#include "engine/sound/sound.h"

/// Plays a creature's calls at random intervals, with a slightly varied pitch. It goes on the
/// creature or on a child of it.
class Voice : public engine::Component {
 public:
  /// The creature's sounds; a random one is played each time.
  std::vector<std::shared_ptr<engine::Sound>> says;
  float pitch = 1;  // an adult's pitch; smaller creatures sound higher
  /// The range of the random pause between two of the creature's sounds, in seconds.
  float pauseFrom = 12, pauseTo = 45;
  float reach = 18;  // the distance from the camera up to which the voice is heard
  DESCRIBE(Voice, engine::Component, says, pitch, pauseFrom, pauseTo, reach)
  REQUIRED(says)

  void Speak();
  /// Plays any clip in this voice at once, such as a cry of pain. Does nothing for null, or while
  /// the camera is beyond `reach`.
  void Say(const std::shared_ptr<engine::Sound>& clip);
  void OnStart() override { StartRoutine(SpeakNowAndThen()); }

 private:
  engine::Routine SpeakNowAndThen();
};
