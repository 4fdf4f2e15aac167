#pragma once

#include "engine/graphics/camera.h"
#include "framework/managers/game_callbacks.h"
#include "framework/settings/global_settings.h"

/// On the sun's light, tagged "Sun": the clock of the world. It turns and dims the light, and
/// colours the air, the sky and the clouds.
class SunController : public engine::Component,
                      public SunClock,
                      public Common::Managers::IGameCallbacksListener {
 public:
  float secondsInFullDay = 120;  // game s
  float gameStartTimeOfDay = 0.4f;
  float timeMultiplier = 1;
  float dayComingTime = 0.2f, dayStartTime = 0.25f;       // dawn
  float nightComingTime = 0.8f, nightStartTime = 0.916f;  // dusk
  DESCRIBE(SunController, engine::Component, secondsInFullDay, gameStartTimeOfDay, timeMultiplier,
           dayComingTime, dayStartTime, nightComingTime, nightStartTime)

  /// 0..1 from midnight to midnight.
  float currentTimeOfDay() const { return time_; }
  void SetCurrentTimeOfDay(float part) override { time_ = part; }
  bool IsNight() const { return time_ > nightStartTime || time_ < dayStartTime; }
  GlobalSettings::TimeOfDay GetTimeOfDay() const;

 private:
  float time_ = 0.4f;
};
