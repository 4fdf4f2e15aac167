#pragma once

#include "engine/graphics/air.h"
#include "framework/managers/game_callbacks.h"
#include "options/global_settings.h"

/// On the sun's light, tagged "Sun": the clock of the world. It turns and dims the light, colours
/// the air, and lets the clouds drift.
class SunController : public engine::Component,
                      public SunClock,
                      public Common::Managers::IGameCallbacksListener {
 public:
  /// The air's flat light follows the day too; this is its colour at noon.
  bool overrideAmbientLight = false;
  engine::Color ambientLightColor{0.35f, 0.35f, 0.35f, 1},
      nightAmbientColor{0.38f, 0.45f, 0.70f, 1};
  float secondsInFullDay = 120;  // game s
  float gameStartTimeOfDay = 0.4f;
  float timeMultiplier = 1;

  /// Holds the clouds: a strip of four tiles along x, which is endless since the first one is put
  /// behind the last. Its parent follows the player.
  engine::Ref<engine::Object> cloudsParent;
  float cloudsMovingSpeed = 1;  // units in a 60th of a second
  bool disableClouds = false;

  bool disableFog = false;  // leaves alone how bright the light is, and the air
  engine::Color fogDayColor{200 / 255.0f, 222 / 255.0f, 239 / 255.0f, 1};
  engine::Color fogNightColor{22 / 255.0f, 31 / 255.0f, 52 / 255.0f, 1};

  float nightComingTime = 0.8f, nightStartTime = 0.916f;  // dusk
  float dayComingTime = 0.2f, dayStartTime = 0.25f;       // dawn
  bool disableMovingSun = false;
  DESCRIBE(SunController, engine::Component, overrideAmbientLight, ambientLightColor,
           nightAmbientColor, secondsInFullDay, gameStartTimeOfDay, timeMultiplier, cloudsParent,
           cloudsMovingSpeed, disableClouds, disableFog, fogDayColor, fogNightColor,
           nightComingTime, nightStartTime, dayComingTime, dayStartTime, disableMovingSun)

  /// 0..1 from midnight to midnight.
  float currentTimeOfDay() const { return time_; }
  void SetCurrentTimeOfDay(float part) override { time_ = part; }
  bool IsNight() const { return time_ > nightStartTime || time_ < dayStartTime; }
  /// In the loaded world.
  static bool IsNightNow();
  /// That of the world; none outside of one.
  static SunController* Current();
  GlobalSettings::TimeOfDay GetTimeOfDay() const override;
  /// 0 at night, 1 by day.
  float LightFactor() const;

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

  void OnGameSavedFrequent() override;
  void OnGameplayStarted() override;

 protected:
  virtual void UpdateSun();

 private:
  void ColorLight(float factor);
  void MoveClouds();

  float time_ = 0;
  engine::Ref<engine::Light> sun_;
  engine::Ref<engine::Air> air_;
  engine::Color sunColor_;
  float sunInitialIntensity_ = 1;
};

/// The sun where monsters come at night: each survived day is shorter than the one before.
class SunControllerProgressiveSurvival : public SunController {
 public:
  float shortenTheDayAmountPerDay = 0.05f;  // of a whole day
  int daysToMaxProgression = 5;
  DESCRIBE(SunControllerProgressiveSurvival, SunController, shortenTheDayAmountPerDay,
           daysToMaxProgression)

  void OnCreated() override;

 protected:
  void UpdateSun() override;

 private:
  float initialDayStartTime_ = 0, initialDayComingTime_ = 0;
  float initialNightStartTime_ = 0, initialNightComingTime_ = 0;
};
