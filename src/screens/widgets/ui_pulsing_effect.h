#pragma once

#include "engine/animation/curve.h"
#include "engine/canvas/area.h"

/// Lets a part of the interface swell and shrink again and again, to draw the eye to it; also while
/// the game's time stands still. All times are real seconds.
class UIPulsingEffect : public engine::Component {
 public:
  engine::Ref<engine::Area> target;  // else its own
  engine::Curve bulkCurve = engine::Curve::Ease(0, 0, 1, 1);
  float bulkDuration = 1, bulkScale = 1.2f;  // of the size it has at first
  engine::Curve compressingCurve = engine::Curve::Ease(0, 0, 1, 1);
  float compressingDuration = 1, compressingScale = 0.8f;
  bool startOnEnable = true;
  float startTime = 1, betweenPause = 1, pauseTime = 1;
  bool defaultPauseSize = true;  // returns to its first size for the pause, in `defaultTime`
  float defaultTime = 0.3f;
  DESCRIBE(UIPulsingEffect, engine::Component, target, bulkCurve, bulkDuration, bulkScale,
           compressingCurve, compressingDuration, compressingScale, startOnEnable, startTime,
           betweenPause, pauseTime, defaultPauseSize, defaultTime)

  /// Begins anew, with the wait of `startTime`.
  void StartEffect();
  void StopEffect();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { StopEffect(); }

 private:
  engine::Routine Pulse();
  /// Both are parts of the first size.
  engine::Routine Animate(float from, float to, engine::Curve curve, float duration);

  engine::vec3 startScale_{1};
};
