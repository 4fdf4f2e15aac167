// The player's options. Each is an entry of the store.
//
//   GlobalSettings::SetFovLevel(80);
//   GlobalSettings::LoadSettings();        // applies them
#pragma once

#include "engine/core/describe.h"

class GlobalSettings {
 public:
  enum class MovingMode { WALKING, FLYING };
  enum class TimeOfDay { MORNING, MIDDAY, TWILIGHT, NIGHT };

  static constexpr const char *GAME_MODE_PATH = "mode", *QUALITY_LEVEL_PATH = "qualityLevel",
                              *FOV_LEVEL_PATH = "fovLevel", *TIME_OF_DAY_PATH = "timeOfDay",
                              *VIEW_DISTANCE_PATH = "viewDistance",
                              *SENSITIVITY_PATH = "cameraSensitivity", *VOLUME_PATH = "volume",
                              *FULL_SCREEN_PATH = "fullScreen";

  static MovingMode mode();
  static void SetMode(MovingMode value);
  static int qualityLevel();  // the graphics quality, 0..2; 2 adds ambient occlusion
  static void SetQualityLevel(int value);
  static int fovLevel();  // the field of view in degrees, 50..100
  static void SetFovLevel(int value);
  static TimeOfDay timeOfDay();
  static void SetTimeOfDay(TimeOfDay value);
  static int viewDistance();  // how far the player sees, in cells: 45..240
  static void SetViewDistance(int value);
  /// If the configuration overrides the view distance, stores that value. Returns the stored
  /// distance.
  static int TryToGetDefaultViewDistanceFromModel();
  static float sensitivity();  // the factor on mouse look speed; 1 is normal
  static void SetSensitivity(float value);
  // SetVolume and SetFullScreen take effect at once, without LoadSettings.
  static int volume();  // the master volume, 0..100
  static void SetVolume(int percent);
  static bool fullScreen();
  static void SetFullScreen(bool on);

  /// Makes the next LoadSettings move the sun to timeOfDay(). Without this call the sun keeps its
  /// own time.
  static void SetTimeOfDayDirty();

  /// Applies the stored field of view, view distance and quality. After SetTimeOfDayDirty it also
  /// moves the sun to timeOfDay().
  static void LoadSettings();
};
DESCRIBE_ENUM_IN(GlobalSettings, MovingMode, WALKING, FLYING)
DESCRIBE_ENUM_IN(GlobalSettings, TimeOfDay, MORNING, MIDDAY, TWILIGHT, NIGHT)

/// The interface through which the options reach the component on the object tagged "Sun".
class SunClock {
 public:
  virtual ~SunClock() = default;
  /// Sets the time of day: 0 and 1 are midnight, 0.5 is noon.
  virtual void SetCurrentTimeOfDay(float time) = 0;
  virtual GlobalSettings::TimeOfDay GetTimeOfDay() const = 0;
};
