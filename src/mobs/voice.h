#pragma once

#include <memory>
#include <vector>

#include "engine/core/object.h"
#include "engine/sound/sound.h"

/// Lets a creature be heard now and then, each time a little different. On it, or below it.
class Voice : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Sound>> says;  // one of these
  float pitch = 1;                                   // of the grown-up; young ones speak higher
  float pauseFrom = 12, pauseTo = 45;                // seconds
  float reach = 18;                                  // units
  DESCRIBE(Voice, engine::Component, says, pitch, pauseFrom, pauseTo, reach)
  REQUIRED(says)

  void Speak();
  /// Anything else that it lets be heard at once, such as a cry.
  void Say(const std::shared_ptr<engine::Sound>& clip);
  void OnStart() override { StartRoutine(SpeakNowAndThen()); }

 private:
  engine::Routine SpeakNowAndThen();
};
