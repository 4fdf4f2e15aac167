#pragma once

#include "engine/core/object.h"

/// A damped chase camera: it eases its own object to a point behind `target` and looks at it.
class SmoothFollow2 : public engine::Component {
 public:
  engine::Ref<engine::Object> target;
  float distance = 3, height = 3;           // the offset, in the target's local space
  float damping = 5, rotationDamping = 10;  // easing rates per second; higher is tighter
  bool smoothRotation = true;               // if false, it faces the target at once
  bool followBehind = true;                 // if false, it stays in front of the target
  DESCRIBE(SmoothFollow2, engine::Component, target, distance, height, damping, rotationDamping,
           smoothRotation, followBehind)

  void OnLateFrame() override;
};
