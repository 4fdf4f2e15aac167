/*
 * Fades an image between two colours by the time since To was called. The image moves only when
 * Update is called, so call it repeatedly.
 */
#include "screens/widgets/color_fade.h"

#include <algorithm>

#include "engine/core/clock.h"

namespace GameUI {

void ColorFade::Start(engine::Image* image, engine::Color base) {
  base_ = target_ = base;
  if (image) image->color = base;
}

// base_ stays as it is, so a new fade starts from the base colour again.
void ColorFade::To(engine::Color target) {
  target_ = target;
  startTime_ = engine::Clock::SinceStart();
}

void ColorFade::Update(engine::Image* image, float duration) const {
  if (!image || image->color == target_) return;
  // The minimum of 0.1 prevents a division by zero.
  double progress = (engine::Clock::SinceStart() - startTime_) / std::max(duration, 0.1f);
  image->color = Lerp(base_, target_, static_cast<float>(std::clamp(progress, 0.0, 1.0)));
}

}  // namespace GameUI
