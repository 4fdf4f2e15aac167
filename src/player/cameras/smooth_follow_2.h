#pragma once

#include "engine/core/object.h"

/// A damped chase camera: it eases its own object to a point behind `target` and looks at it.
class SmoothFollow2 : public engine::Component {
 public:
  engine::Ref<engine::Object> target;
  /// The camera's offset behind and above the target, in the target's space.
  float distance = 3, height = 3;
  float damping = 5, rotationDamping = 10;  // easing rates per second; higher is tighter
  bool smoothRotation = true;  // if false, the camera turns to the target without easing
  bool followBehind = true;    // if false, the camera stays in front of the target
  DESCRIBE(SmoothFollow2, engine::Component, target, distance, height, damping, rotationDamping,
           smoothRotation, followBehind)

  void OnLateFrame() override;
};
