#pragma once

#include "engine/canvas/image.h"

namespace GameUI {

/// Fades a hold button's image to its pressed colour, and snaps it back on release.
class ColorFade {
 public:
  void Start(engine::Image* image, engine::Color base);
  void To(engine::Color target);
  /// Sets the image's colour to the current point of the fade; call it in every GUI pass. The fade
  /// lasts `duration` real seconds, but at least 0.1.
  void Update(engine::Image* image, float duration) const;

 private:
  engine::Color base_, target_;
  double startTime_ = 0;
};

}  // namespace GameUI
