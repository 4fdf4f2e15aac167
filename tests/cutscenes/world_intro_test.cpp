// Tests of the camera flight that introduces a new world.
#include "cutscenes/world_intro.h"

#include "common/scene/camera_handle.h"
#include "cutscenes/cut_scenes_manager.h"
#include "options/global_settings.h"
#include "tests/worlds/play.h"
#include "voxel/terrain/landscape.h"

namespace {
using namespace Play;

struct WorldIntroTest : GameTest {
  CutScenesManager& scenes = Manager::Get<CutScenesManager>();
  // The flight belongs to an object of its own, which starts the scene through the manager when a
  // new world is entered.
  WorldIntroTest() { engine::CreateObject("intro").Add<WorldIntro>(); }
};

TEST_F(WorldIntroTest, CameraFliesOverEachLandscapeAndNeverThroughBlocks) {
  GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  for (const auto& landscape : Dunmarl::Landscape::All()) {
    Worlds().ChangeWorld(Worlds().AddNewUserWorld(landscape.key, landscape.key), true);
    // Waits up to 20 seconds for the world to load and the flight to begin.
    for (int i = 0; i < 200 && !scenes.IsPlaying(); ++i) Pass(0.1);
    ASSERT_TRUE(scenes.IsPlaying()) << landscape.key;
    // Asked for during the flight, when the main camera is the flying one. The flight has to end
    // within half a block of this camera.
    engine::Camera* eyes = scenes.PlayersCamera();
    engine::vec3 last;
    int inside = 0;
    double start = engine::Clock::Time();
    // Samples the flight 20 times a second. The limit of 15 seconds keeps a flight that never ends
    // from hanging the test; the check below allows 11.
    for (; scenes.IsPlaying() && engine::Clock::Time() < start + 15; Pass(0.05)) {
      last = CameraHandle::Main()->Owner().Position();
      const auto cell = Dunmarl::Engine::PositionToVoxelInfo(last);
      // A position without a voxel counts as free.
      inside += cell && cell.GetVoxel() != 0;
    }
    EXPECT_EQ(inside, 0) << landscape.key << " " << Dunmarl::Engine::WorldSeed();
    EXPECT_LT(engine::Clock::Time(), start + 11);
    EXPECT_LT(glm::distance(last, eyes->Owner().Position()), 0.5f)
        << landscape.key << " must end at the player's camera " << Dunmarl::Engine::WorldSeed();
    Pass(0.2);
    EXPECT_TRUE(States::IsPlaying());
  }
}

TEST_F(WorldIntroTest, IntroIsShownOnceInEachWorld) {
  const std::string other = Worlds().AddNewUserWorld("Other");
  Worlds().ChangeWorld(other, true);
  Pass(5);
  EXPECT_TRUE(scenes.IsPlaying());
  scenes.End();
  Pass(1);
  // Leaves for the base world and comes back, so the world must have remembered that its intro was
  // shown.
  Enter(SavedWorldManager::BASE_WORLD_ID);
  Enter(other);
  Pass(3);
  EXPECT_FALSE(scenes.IsPlaying());
}

}  // namespace
