#pragma once

#include "engine/core/object.h"

/// Shakes its object for a moment: a place of the camera that nobody else turns.
class HitShakeEffect : public engine::Component {
 public:
  float shakeDuration = 0.5f;  // real seconds
  float strength = 2.5f;       // degrees
  DESCRIBE(HitShakeEffect, engine::Component, shakeDuration, strength)

  void StartShake() { left_ = shakeDuration; }
  void OnFrame() override;

 private:
  float left_ = 0;
};
