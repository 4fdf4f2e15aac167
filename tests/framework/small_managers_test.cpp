/*
 * Tests three small managers and the main camera's look-up, mostly through what happens when
 * objects are destroyed or values are out of range. The achievement test uses the services fixture
 * because its manager must be configured before it is initialised; the others add their component
 * directly to an active scene.
 */
#include "common/scene/camera_handle.h"
#include "common/scene/game_canvas_root.h"
#include "engine/core/scene.h"
#include "engine/store/store.h"
#include "framework/managers/achievements.h"
#include "framework/managers/canvas_manager.h"
#include "framework/managers/total_playtime_manager.h"
#include "tests/engine/fixture.h"
#include "tests/framework/services.h"

namespace {
using namespace Common::Managers;
using engine::CreateObject;

struct SmallManagers : EngineTest {};

TEST_F(SmallManagers, TheCanvasWithAGameCanvasRootIsTheMainOneUntilItIsDestroyed) {
  auto& manager = CreateObject("manager").Add<CanvasManager>();
  CreateObject("another").Add<engine::Canvas>();
  auto& root = CreateObject("root");
  auto& marked = root.Add<engine::Canvas>();
  root.Add<GameCanvasRoot>();
  EXPECT_EQ(&manager.canvas(), &marked);
  // The root was created last but is moved to the front of the scene.
  EXPECT_EQ(root.SiblingIndex(), 0);

  engine::Destroy(&root);
  // Without a marked canvas, the manager falls back to another one that exists.
  EXPECT_EQ(manager.canvas().Owner().Name(), "another");
  engine::Destroy(&manager.canvas().Owner());
  // No canvas is left now, so the manager makes one. It must keep it, or the second call would
  // return a different canvas.
  engine::Canvas& made = manager.canvas();
  EXPECT_EQ(&manager.canvas(), &made);
}

TEST_F(SmallManagers, PlayTimeAddsUpOverAllRunsAndIncludesPauses) {
  // Stands for the play time of earlier runs.
  engine::Store::Set("timeSinceStartup", 100);
  CreateObject("playtime").Add<TotalPlaytimeManager>();
  engine::Clock::SetScale(0);
  Pass(25);
  // The total grows in steps of ten seconds: 25 seconds add 20 to the stored 100, and after 31
  // seconds it is 130. The clock's scale is 0, so real time is counted.
  EXPECT_EQ(TotalPlaytimeManager::GetTotalPlaytime(), 120);
  Pass(6);
  EXPECT_EQ(TotalPlaytimeManager::GetTotalPlaytime(), 130);
}

TEST_F(SmallManagers, TheMainCameraIsTheNewestThatExists) {
  EXPECT_EQ(CameraHandle::Main(), nullptr);
  auto add = [] {
    auto& camera = CreateObject("camera").Add<engine::Camera>();
    camera.Owner().Add<CameraHandle>();
    return &camera;
  };
  auto *first = add(), *second = add(), *third = add();
  third->Owner().SetActive(false);
  EXPECT_EQ(CameraHandle::Main(), third) << "also while it is switched off";
  // The middle camera goes first, so when the newest one follows, the look-up must skip the
  // destroyed one and return to the first.
  engine::Destroy(&second->Owner());
  engine::Destroy(&third->Owner());
  EXPECT_EQ(CameraHandle::Main(), first);
}

struct AchievementSettings : ServicesTest {};

TEST_F(AchievementSettings, AchievementsAreReportedUnderThePlatformsIds) {
  auto& achievements = Add<Gameplay::AchievementsManager>();
  achievements.achievementSettings = {{"The first catch", "P-17", "firstFish"}};
  Start();
  std::string heard;
  achievements.advancedOnPlatform.Add(
      [&](const std::string& id, int percent) { heard += engine::Join(id, ":", percent, " "); });
  // 40 is passed on, 30 is dropped because it is less than what was reached, and 150 is cut to
  // 100.
  for (int percent : {40, 30, 150}) AchievementReporter::Report("firstFish", percent);
  AchievementReporter::Report("unknownToThePlatform", 100);
  EXPECT_EQ(heard, "P-17:40 P-17:100 ");
  // A second entry for the same achievement would make its platform id ambiguous, so Init throws.
  achievements.achievementSettings.push_back({"", "P-18", "firstFish"});
  EXPECT_ANY_THROW(achievements.Init());
}

}  // namespace
