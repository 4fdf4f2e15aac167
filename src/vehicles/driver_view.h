#pragma once

#include "engine/bodies/body.h"

/// Leads the eyes of who drives: along his way, a little into the bend and down onto the vehicle.
/// The hand can turn them anywhere; soon after they come back.
class DriverView {
 public:
  /// Every frame. With `lookDown` degrees.
  void Update(const engine::Body& vehicle, float lookDown);
  void Reset() { rested_ = LookAround; }

 private:
  static constexpr float LookAround = 1.2f;  // seconds
  float rested_ = LookAround;                // of the hand
};
