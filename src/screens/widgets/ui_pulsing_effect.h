#pragma once

#include "engine/animation/curve.h"
#include "engine/canvas/area.h"

/// Makes a UI element grow and shrink in a loop to draw attention, also while the game is paused.
/// All times are real seconds.
class UIPulsingEffect : public engine::Component {
 public:
  engine::Ref<engine::Area> target;  // the element that pulses; null means this object's own Area
  engine::Curve bulkCurve = engine::Curve::Ease(0, 0, 1, 1);
  /// The seconds that a pulse takes to grow, and the size it grows to as a factor of the original
  /// size.
  float bulkDuration = 1, bulkScale = 1.2f;
  engine::Curve compressingCurve = engine::Curve::Ease(0, 0, 1, 1);
  float compressingDuration = 1, compressingScale = 0.8f;
  bool startOnEnable = true;
  float startTime = 1, betweenPause = 1, pauseTime = 1;
  /// If set, the element returns to its original size, within `defaultTime`, at the end of each
  /// pulse.
  bool defaultPauseSize = true;
  float defaultTime = 0.3f;
  DESCRIBE(UIPulsingEffect, engine::Component, target, bulkCurve, bulkDuration, bulkScale,
           compressingCurve, compressingDuration, compressingScale, startOnEnable, startTime,
           betweenPause, pauseTime, defaultPauseSize, defaultTime)

  /// Restarts the pulsing after a wait of `startTime`.
  void StartEffect();
  void StopEffect();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { StopEffect(); }

 private:
  engine::Routine Pulse();
  /// Scales the target along `curve` over `duration` real seconds. `from` and `to` are factors of
  /// the original size.
  engine::Routine Animate(float from, float to, engine::Curve curve, float duration);

  engine::vec3 startScale_{1};
};
