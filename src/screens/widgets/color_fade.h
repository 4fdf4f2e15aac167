#pragma once

#include "engine/canvas/image.h"

namespace GameUI {

/// Fades a hold button's image to its pressed colour, and snaps it back on release.
class ColorFade {
 public:
  void Start(engine::Image* image, engine::Color base);
  void To(engine::Color target);
  /// Call it in every GUI pass. `duration` is in real seconds, and at least 0.1.
  void Update(engine::Image* image, float duration) const;

 private:
  engine::Color base_, target_;
  double startTime_ = 0;
};

}  // namespace GameUI
