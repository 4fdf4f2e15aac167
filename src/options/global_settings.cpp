/*
 * Keeps the options in the engine's store, where the getters supply a default for an entry that
 * isn't there. Most setters only write the entry, and LoadSettings later passes field of view,
 * view distance and quality on to the camera, the far land and the engine. Volume and full screen
 * skip that step, because their setters apply the value themselves. A new time of day also needs
 * the shared flag `timeChanged`, which SetTimeOfDayDirty raises and LoadSettings clears.
 */
#include "options/global_settings.h"

#include <cmath>

#include "common/scene/camera_handle.h"
#include "common/scene/lens.h"
#include "engine/core/loop.h"
#include "engine/graphics/window.h"
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/managers/connection_info_manager.h"
#include "voxel/engine_settings_module.h"
#include "voxel/stream/far_land.h"

namespace Store = engine::Store;

namespace {
bool timeChanged = false;
// Drops a pending change of time, so that a request made before the reset can't move the sun after
// it.
const engine::LoopStep reset(engine::Phase::Reset, [] { timeChanged = false; });

bool StartsFlying() {
  using Common::Managers::ConnectionInfoManager, Common::Managers::Manager;
  if (!Manager::Contains<ConnectionInfoManager>()) return false;
  const std::string& game = Manager::Get<ConnectionInfoManager>().gameName;
  return game == "pellmor.creative" || game == "pellmor.marrowby.two";
}
}  // namespace

GlobalSettings::MovingMode GlobalSettings::mode() {
  // The game's name decides only the default; a mode stored by SetMode takes precedence. The
  // numbers follow the order of the enum: 0 is WALKING, 1 is FLYING.
  return static_cast<MovingMode>(Store::GetInt(GAME_MODE_PATH, StartsFlying() ? 1 : 0));
}
void GlobalSettings::SetMode(MovingMode value) {
  Store::Set(GAME_MODE_PATH, static_cast<int>(value));
}
int GlobalSettings::qualityLevel() { return Store::GetInt(QUALITY_LEVEL_PATH, 0); }
void GlobalSettings::SetQualityLevel(int value) { Store::Set(QUALITY_LEVEL_PATH, value); }
int GlobalSettings::fovLevel() {
  return std::clamp(Store::GetInt(FOV_LEVEL_PATH, 70), 50, 100);  // the slider's range
}
void GlobalSettings::SetFovLevel(int value) { Store::Set(FOV_LEVEL_PATH, value); }
GlobalSettings::TimeOfDay GlobalSettings::timeOfDay() {
  return static_cast<TimeOfDay>(Store::GetInt(TIME_OF_DAY_PATH, 1));
}
void GlobalSettings::SetTimeOfDay(TimeOfDay value) {
  Store::Set(TIME_OF_DAY_PATH, static_cast<int>(value));
}
int GlobalSettings::viewDistance() {
  using Common::Managers::Manager;
  int distance = 90;
  if (Manager::Contains<Gameplay::ModelManager>())
    distance = Gameplay::ModelManager::Of<Common::Managers::EngineSettingsModule>()
                   .GetEngineDefaultViewDistance();
  // The limits hold for the default as well as for a stored value: 30 gives 45, and 300 gives 240.
  // The default isn't written to the store, so it follows the configuration until a distance is
  // set.
  return std::clamp(Store::GetInt(VIEW_DISTANCE_PATH, distance), 45, 240);
}
void GlobalSettings::SetViewDistance(int value) { Store::Set(VIEW_DISTANCE_PATH, value); }
int GlobalSettings::TryToGetDefaultViewDistanceFromModel() {
  const auto& settings = Gameplay::ModelManager::Of<Common::Managers::EngineSettingsModule>();
  // This replaces a distance that the player has chosen. The value returned below is the stored
  // one, without the limits that viewDistance() applies.
  if (settings.GetEnableEngineSettings()) SetViewDistance(settings.GetEngineDefaultViewDistance());
  return Store::GetInt(VIEW_DISTANCE_PATH, 90);
}
float GlobalSettings::sensitivity() { return Store::GetFloat(SENSITIVITY_PATH, 1); }
void GlobalSettings::SetSensitivity(float value) { Store::Set(SENSITIVITY_PATH, value); }
int GlobalSettings::volume() { return std::clamp(Store::GetInt(VOLUME_PATH, 100), 0, 100); }
void GlobalSettings::SetVolume(int percent) {
  using Gameplay::Audio::MixersManager, Common::Managers::Manager;
  // Stored first, because the lines below read it back through volume(), which limits it to
  // 0..100. A volume of 10 gives 33 * log10(0.1) = -33 decibels. Zero needs its own case, since
  // its logarithm is minus infinity.
  Store::Set(VOLUME_PATH, percent);
  // Half the volume is -10 decibels, which sounds half as loud.
  const float decibels = volume() > 0 ? 33 * std::log10(static_cast<float>(volume()) / 100) : -80;
  if (Manager::Contains<MixersManager>()) Manager::Get<MixersManager>().SetMainVolume(decibels);
}
bool GlobalSettings::fullScreen() { return Store::GetInt(FULL_SCREEN_PATH) != 0; }
void GlobalSettings::SetFullScreen(bool on) {
  Store::Set(FULL_SCREEN_PATH, on ? 1 : 0);
  engine::Window::SetFullscreen(on);
}
void GlobalSettings::SetTimeOfDayDirty() { timeChanged = true; }

void GlobalSettings::LoadSettings() {
  // Without a main camera only the field of view is skipped; the other settings are still applied.
  if (engine::Camera* camera = CameraHandle::Main())
    Lens::Of(*camera).SetBase(static_cast<float>(fovLevel()));
  Dunmarl::FarLand::ViewDistance = static_cast<float>(viewDistance());
  engine::SetQuality(qualityLevel());  // the highest level adds ambient occlusion
  if (!timeChanged) return;
  // The request is used up here, even if no object with a SunClock is found below.
  timeChanged = false;
  engine::Object* sun = engine::FindTagged("Sun");
  // Relies on the order of TimeOfDay: MORNING (0) gives 1 * 6 / 24 = 0.25, MIDDAY 0.5, TWILIGHT
  // 0.75 and NIGHT 1, which is midnight.
  if (auto* clock = sun ? sun->Get<SunClock>() : nullptr)
    clock->SetCurrentTimeOfDay((static_cast<float>(timeOfDay()) + 1) * 6 / 24);
}

namespace {
const engine::Command sight("sight", "CELLS: sets the view distance",
                            [](const engine::Words& words) -> std::string {
                              GlobalSettings::SetViewDistance(static_cast<int>(words.Number(0)));
                              GlobalSettings::LoadSettings();
                              return "";
                            });
}  // namespace
