#pragma once

#include "engine/core/object.h"

/// The camera shake of a hit. Put it on a parent of the camera that nothing else rotates.
class HitShakeEffect : public engine::Component {
 public:
  float shakeDuration = 0.5f;  // the length of a camera shake, in real seconds
  float strength = 2.5f;       // the largest rotation, in degrees, at the start of a shake
  DESCRIBE(HitShakeEffect, engine::Component, shakeDuration, strength)

  void StartShake() { left_ = shakeDuration; }
  void OnFrame() override;

 private:
  float left_ = 0;
};
