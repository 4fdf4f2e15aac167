#pragma once

#include "engine/canvas/text.h"

namespace Common::GameUI {

/// Counts up in the Text on the same object, with a bump and a sound for each step.
class AnimatedTextCounter : public engine::Component {
 public:
  static constexpr float BUMPS_INTERVAL = 0.15f;  // real seconds between two counting steps
  static constexpr float BUMP_X_SCALE = 1.125f, BUMP_Y_SCALE = 1.1f;
  bool playCoinBumpSound = true;
  DESCRIBE(AnimatedTextCounter, engine::Component, playCoinBumpSound)

  void Animate(int from, int to);
  /// Counts from the shown number up to `to`. It jumps there if `to` is lower or `immediate` is
  /// set.
  void AnimateTo(int to, bool immediate = false);
  /// Writes the counter's current number into the Text component.
  void RefreshValue();

  void OnCreated() override { RefreshValue(); }
  void OnGui() override;

 private:
  void Bump();

  int current_ = 0, target_ = 0;
  double lastBumpTime_ = -1;
};

}  // namespace Common::GameUI
