// How fast the pictures come.
#pragma once

#include "engine/canvas/text.h"
#include "engine/core/object.h"

namespace Common::Utils {

/// Writes the smoothed length of a frame, and the frames a second, into the Text beside it. Empty
/// while the game stands still.
class FPSDisplay : public engine::Component {
 public:
  bool milliseconds = true;
  bool average = false;  // adds that of the last five seconds
  DESCRIBE(FPSDisplay, engine::Component, milliseconds, average)
  void OnFrame() override;

 private:
  float smoothed_ = 0, passed_ = 0;  // seconds
  int frames_ = 0;                   // of the present five seconds
  std::string avgFps_;
};

}  // namespace Common::Utils

/// Logs the average length of a frame for each of half a minute's seconds of play, then is gone.
class FPSMeasurer : public engine::Component {
 public:
  int measurementsDestCount = 30;
  float measureLength = 1;  // seconds
  DESCRIBE(FPSMeasurer, engine::Component, measurementsDestCount, measureLength)

  void Reset();
  void OnStart() override;
  void OnFrame() override;

 private:
  int fpsCount_ = 0;
  double fpsSum_ = 0, lastMeasureTime_ = 0;  // seconds
  std::string measurements_;
  int measured_ = 0;
};
