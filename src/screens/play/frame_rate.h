// Components that show and log the frame rate.
#pragma once

#include "engine/canvas/text.h"
#include "engine/core/object.h"

namespace Common::Utils {

/// Writes the smoothed frame time and the frames per second into the Text on the same object. The
/// text is empty while the game is paused.
class FPSDisplay : public engine::Component {
 public:
  bool milliseconds = true;
  bool average = false;  // also shows the average frame rate of the last five seconds
  DESCRIBE(FPSDisplay, engine::Component, milliseconds, average)
  void OnFrame() override;

 private:
  /// In seconds: the smoothed frame time, and the time since the average frame rate was last
  /// updated.
  float smoothed_ = 0, passed_ = 0;
  int frames_ = 0;  // frames since the average frame rate was last updated
  std::string avgFps_;
};

}  // namespace Common::Utils

/// Measures the average frame time during play about `measurementsDestCount` times, logs the
/// results, and removes itself.
class FPSMeasurer : public engine::Component {
 public:
  int measurementsDestCount = 30;
  float measureLength = 1;  // real seconds that each measurement lasts
  DESCRIBE(FPSMeasurer, engine::Component, measurementsDestCount, measureLength)

  void Reset();
  void OnStart() override;
  void OnFrame() override;

 private:
  int fpsCount_ = 0;
  /// In seconds: the sum of the current measurement's frame times, and the time at which it began.
  double fpsSum_ = 0, lastMeasureTime_ = 0;
  std::string measurements_;
  int measured_ = 0;
};
