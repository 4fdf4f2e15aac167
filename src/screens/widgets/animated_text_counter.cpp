/*
 * Counts a number up in steps, each of which enlarges the text for a moment. Animate and AnimateTo
 * set the target, and OnGui takes the next step once BUMPS_INTERVAL has passed.
 */
#include "screens/widgets/animated_text_counter.h"

#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"

namespace Common::GameUI {

REGISTER_COMPONENT(AnimatedTextCounter)

void AnimatedTextCounter::RefreshValue() {
  if (auto* text = Owner().Get<engine::Text>()) text->text = std::to_string(current_);
}

// Doesn't write `from` into the text; the first change there comes with the next step or
// RefreshValue.
void AnimatedTextCounter::Animate(int from, int to) {
  current_ = from;
  target_ = to;
}

void AnimatedTextCounter::AnimateTo(int to, bool immediate) {
  target_ = to;
  if (!immediate && current_ < to) return Bump();
  current_ = to;
  RefreshValue();
}

void AnimatedTextCounter::OnGui() {
  double sinceBump = engine::Clock::SinceStart() - lastBumpTime_;
  if (current_ != target_ && sinceBump > BUMPS_INTERVAL) return Bump();
  // Falls from 1 to 0 after a step. Halfway, the x scale is 1 + 0.125 * 0.5 = 1.0625.
  float left = 1 - engine::Clamp01(static_cast<float>(sinceBump) / BUMPS_INTERVAL);
  engine::vec3 scale(1 + (BUMP_X_SCALE - 1) * left, 1 + (BUMP_Y_SCALE - 1) * left, 1);
  if (Owner().LocalScale() != scale) Owner().SetLocalScale(scale);
}

// From 0 to 10 the text shows 5, 7, 8, 9, 10. A target below the current number is reached in one
// step.
void AnimatedTextCounter::Bump() {
  lastBumpTime_ = engine::Clock::SinceStart();
  Owner().SetLocalScale({BUMP_X_SCALE, BUMP_Y_SCALE, 1});
  // Each step adds half of the difference, so that a large number takes hardly longer than a small
  // one.
  current_ = std::min(current_ + std::max((target_ - current_) / 2, 1), target_);
  RefreshValue();
  if (playCoinBumpSound) Audio::MixersManager::Play("coin_bump");
}

}  // namespace Common::GameUI
