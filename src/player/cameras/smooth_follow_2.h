#pragma once

#include "engine/core/object.h"

/// Lets a camera chase something softly.
class SmoothFollow2 : public engine::Component {
 public:
  engine::Ref<engine::Object> target;
  float distance = 3, height = 3;           // from the target, in its own space
  float damping = 5, rotationDamping = 10;  // the larger, the faster it is there
  bool smoothRotation = true;
  bool followBehind = true;  // else from the front
  DESCRIBE(SmoothFollow2, engine::Component, target, distance, height, damping, rotationDamping,
           smoothRotation, followBehind)

  void OnLateFrame() override;
};
