#pragma once

#include "engine/canvas/image.h"

namespace GameUI {

/// Fades a picture to the colour of a held button, and back at once.
class ColorFade {
 public:
  void Start(engine::Image* image, engine::Color base);
  void To(engine::Color target);
  /// Each GUI pass; `duration` is in real seconds, 0.1 at least.
  void Update(engine::Image* image, float duration) const;

 private:
  engine::Color base_, target_;
  double startTime_ = 0;
};

}  // namespace GameUI
