/*
 * Tests that global settings are limited, defaulted and applied to the scene. Values go in through
 * the setters, and LoadSettings passes them on to the camera, the land, the engine's quality and
 * the sun. The fixture starts the two managers that defaults are taken from: one knows the game's
 * variant, the other its configuration.
 */
#include "options/global_settings.h"

#include "common/scene/camera_handle.h"
#include "framework/config/model_manager.h"
#include "framework/managers/connection_info_manager.h"
#include "tests/framework/services.h"
#include "voxel/engine_settings_module.h"
#include "voxel/stream/far_land.h"

namespace {
struct Options : ServicesTest {
  Options() {
    engine::Resources::MountContent();
    Add<Common::Managers::ConnectionInfoManager>();
    Add<Gameplay::ModelManager>();
    Start();
  }
};

struct Sun : engine::Component, SunClock {
  DESCRIBE(Sun, engine::Component)
  float time = -1;
  void SetCurrentTimeOfDay(float fraction) override { time = fraction; }
  GlobalSettings::TimeOfDay GetTimeOfDay() const override { return {}; }
};

TEST_F(Options, AStoredFieldOfViewIsKeptWithinTheSlidersRange) {
  // Both values lie outside the range of 50 to 100: 0 is raised to 50 and 180 lowered to 100.
  for (auto [stored, used] : {std::pair(0, 50), {180, 100}}) {
    GlobalSettings::SetFovLevel(stored);
    EXPECT_EQ(GlobalSettings::fovLevel(), used);
  }
}

TEST_F(Options, LoadedOptionsChangeTheCameraTheLandAndTheSun) {
  auto& camera = engine::CreateObject("camera").Add<engine::Camera>();
  camera.Owner().Add<CameraHandle>();
  auto& sun = engine::CreateObject("sun").Add<Sun>();
  sun.Owner().SetTag("Sun");

  GlobalSettings::SetFovLevel(80);
  GlobalSettings::SetViewDistance(200);
  GlobalSettings::SetQualityLevel(2);
  GlobalSettings::SetTimeOfDay(GlobalSettings::TimeOfDay::TWILIGHT);
  GlobalSettings::LoadSettings();
  EXPECT_EQ(camera.fieldOfView, 80);
  EXPECT_EQ(Dunmarl::FarLand::ViewDistance, 200);
  EXPECT_EQ(engine::Quality(), 2);
  // Storing TWILIGHT isn't enough: the time reaches the sun only after it has been marked as
  // dirty.
  EXPECT_EQ(sun.time, -1) << "the sun keeps its own time";

  GlobalSettings::SetTimeOfDayDirty();
  GlobalSettings::LoadSettings();
  // The exchange puts -1 back, so that another call by the next LoadSettings would be noticed.
  EXPECT_EQ(std::exchange(sun.time, -1), 0.75f);
  GlobalSettings::LoadSettings();
  EXPECT_EQ(sun.time, -1) << "the chosen time is applied only once";
}

TEST_F(Options, DefaultsDependOnTheVariantAndTheConfiguration) {
  using Common::Managers::Manager;
  auto& game = Manager::Get<Common::Managers::ConnectionInfoManager>().gameName;
  EXPECT_EQ(GlobalSettings::mode(), GlobalSettings::MovingMode::WALKING);
  game = "pellmor.creative";
  // The variant decides only as long as no mode is stored; the explicit choice below outranks it.
  EXPECT_EQ(GlobalSettings::mode(), GlobalSettings::MovingMode::FLYING);
  GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  EXPECT_EQ(GlobalSettings::mode(), GlobalSettings::MovingMode::WALKING) << "the player's choice";

  // 90 is used while the model has no settings of its own; the assigned 60 then replaces it.
  EXPECT_EQ(GlobalSettings::TryToGetDefaultViewDistanceFromModel(), 90);
  Common::Model::Settings small;
  small.SetInt("engine.enable", 1);
  small.SetInt("engine.defaultviewdistance", 60);
  Gameplay::ModelManager::Of<Common::Managers::EngineSettingsModule>().AssignSettings(small);
  EXPECT_EQ(GlobalSettings::TryToGetDefaultViewDistanceFromModel(), 60);
}

}  // namespace
