#pragma once

#include "engine/graphics/air.h"
#include "framework/managers/game_callbacks.h"
#include "options/global_settings.h"

/// The day and night cycle: a component on the directional light tagged "Sun". It rotates and dims
/// the light, colours the fog and the ambient light, and moves the clouds.
class SunController : public engine::Component,
                      public SunClock,
                      public Common::Managers::IGameCallbacksListener {
 public:
  /// Whether the ambient light follows the day, from `ambientLightColor` at noon to
  /// `nightAmbientColor`.
  bool overrideAmbientLight = false;
  engine::Color ambientLightColor{0.35f, 0.35f, 0.35f, 1},
      nightAmbientColor{0.38f, 0.45f, 0.70f, 1};
  /// The length of a day and night in game seconds, if `timeMultiplier` is 1.
  float secondsInFullDay = 120;
  float gameStartTimeOfDay = 0.4f;
  float timeMultiplier = 1;

  /// The parent of four cloud tiles in a row along x; may be null. As they drift, the first is
  /// moved behind the last, so the row never ends. Its own parent is moved to follow the player.
  engine::Ref<engine::Object> cloudsParent;
  float cloudsMovingSpeed = 1;  // the clouds' drift along x, in units per 1/60 second
  bool disableClouds = false;

  /// If true, the fog and the sunlight's colour and intensity don't follow the time of day. The fog
  /// is still drawn.
  bool disableFog = false;
  engine::Color fogDayColor{200 / 255.0f, 222 / 255.0f, 239 / 255.0f, 1};
  engine::Color fogNightColor{22 / 255.0f, 31 / 255.0f, 52 / 255.0f, 1};

  /// The times of day, 0..1, at which dusk begins and ends.
  float nightComingTime = 0.8f, nightStartTime = 0.916f;
  /// The times of day, 0..1, at which dawn begins and ends.
  float dayComingTime = 0.2f, dayStartTime = 0.25f;
  bool disableMovingSun = false;
  DESCRIBE(SunController, engine::Component, overrideAmbientLight, ambientLightColor,
           nightAmbientColor, secondsInFullDay, gameStartTimeOfDay, timeMultiplier, cloudsParent,
           cloudsMovingSpeed, disableClouds, disableFog, fogDayColor, fogNightColor,
           nightComingTime, nightStartTime, dayComingTime, dayStartTime, disableMovingSun)

  /// The time of day: 0 and 1 are midnight, 0.5 is noon.
  float currentTimeOfDay() const { return time_; }
  void SetCurrentTimeOfDay(float time) override { time_ = time; }
  bool IsNight() const { return time_ > nightStartTime || time_ < dayStartTime; }
  /// Whether it is night in the loaded world. False if none is loaded.
  static bool IsNightNow();
  /// Returns the sun of the loaded world, or null if none is loaded.
  static SunController* Current();
  GlobalSettings::TimeOfDay GetTimeOfDay() const override;
  /// Returns 0 at night and 1 by day, and values between at dusk and dawn.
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

/// The sun of the survival editions: each day that the player survives has less daylight and a
/// longer night, for `daysToMaxProgression` days.
class SunControllerProgressiveSurvival : public SunController {
 public:
  /// The daylight lost for each day survived, as a fraction of the full cycle.
  float shortenTheDayAmountPerDay = 0.05f;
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
