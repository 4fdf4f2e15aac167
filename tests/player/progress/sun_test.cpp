/*
 * Checks the sun's clock and what depends on it: light, fog, the night factor, the saved time and
 * the length of the day, and also the drift of the clouds. Each test makes a sun with Make, then
 * sets its time or lets game time pass. Some values follow at once, others are read after a frame
 * has run.
 */
#include "player/player.h"
#include "sky/sun_controller.h"

#include "engine/store/store.h"
#include "ports/survival.h"
#include "sky/skybox_controller.h"
#include "tests/framework/services.h"

namespace {
using Common::Managers::GameCallbacksManager;
using TimeOfDay = GlobalSettings::TimeOfDay;

struct Sun : ServicesTest {
  Sun() {
    engine::Resources::MountContent();
    callbacks = &Add<GameCallbacksManager>();
    Start();
  }
  /// Creates a sun whose light has the intensity 0.8.
  template <class T = SunController>
  T& Make() {
    // Only the light and the controller are added here. The sky and the air that the tests read
    // from the same object come with the controller.
    auto& object = engine::CreateObject("Sun");
    object.SetTag("Sun");
    object.Add<engine::Light>().intensity = 0.8f;
    return object.Add<T>();
  }
  engine::Ref<GameCallbacksManager> callbacks;
};

TEST_F(Sun, LightAndFogFollowTheTimeOfDay) {
  auto& sun = Make();
  const auto& sky = *sun.Owner().Get<SkyboxController>();
  // Light and night add up to 1 in each row. At 0.225 and 0.858 both are half, yet the first still
  // counts as night and the second as twilight.
  struct {
    float time, light, night;
    bool isNight;
    TimeOfDay part;
  } cases[] = {
      {0, 0, 1, true, TimeOfDay::NIGHT},
      {0.1f, 0, 1, true, TimeOfDay::NIGHT},
      {0.225f, 0.5f, 0.5f, true, TimeOfDay::NIGHT},
      {0.3f, 1, 0, false, TimeOfDay::MORNING},
      {0.5f, 1, 0, false, TimeOfDay::MIDDAY},
      {0.858f, 0.5f, 0.5f, false, TimeOfDay::TWILIGHT},
      {0.95f, 0, 1, true, TimeOfDay::NIGHT},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.time);
    sun.SetCurrentTimeOfDay(expected.time);
    EXPECT_EQ(sun.IsNight(), expected.isNight);
    EXPECT_EQ(sun.GetTimeOfDay(), expected.part);
    EXPECT_NEAR(sky.NightFactor(), expected.night, 0.01f);
    Frame();
    EXPECT_NEAR(sun.Owner().Get<engine::Light>()->intensity, 0.8f * expected.light, 0.01f);
    // The red of the fog runs from 22 at night to 200 by day, so half light gives 111 of 255.
    EXPECT_NEAR(sun.Owner().Get<engine::Air>()->fogColor.r, (22 + 178 * expected.light) / 255,
                0.01f);
  }
}

TEST_F(Sun, TheTimeOfDayAdvancesAndIsSaved) {
  auto& sun = Make();
  sun.secondsInFullDay = 100;
  callbacks->GameplayStarted();
  Frame();
  // The comparison below is exact, so starting again must undo whatever time the frame has added.
  callbacks->GameplayStarted();
  EXPECT_EQ(sun.currentTimeOfDay(), 0.4f);
  // With 100 seconds a day, 10.1 seconds add 0.101 to 0.4.
  Pass(10.1);
  EXPECT_NEAR(sun.currentTimeOfDay(), 0.501f, 0.001f);
  EXPECT_GT(-sun.Owner().Forward().y, 0.99f) << "the sun is high at noon";
  callbacks->FrequentSave();
  EXPECT_EQ(GlobalSettings::timeOfDay(), TimeOfDay::MIDDAY);
  // 0.501 + 0.549 is 1.05, which wraps round to 0.05. Starting the gameplay afterwards returns to
  // the saved 0.501.
  Pass(54.9);
  EXPECT_NEAR(sun.currentTimeOfDay(), 0.05f, 0.001f);
  callbacks->GameplayStarted();
  EXPECT_NEAR(sun.currentTimeOfDay(), 0.501f, 0.001f);
}

TEST_F(Sun, CloudsDriftOverThePlayerWithoutGaps) {
  auto& sun = Make();
  auto& follower = engine::CreateObject("clouds", &sun.Owner());
  sun.cloudsParent = engine::CreateObject("drift", &follower);
  // Four tiles 215 apart span 3 * 215 = 645. The span must stay the same while tiles that have
  // drifted too far are moved to the other end.
  for (int i = 0; i < 4; ++i)
    engine::CreateObject("tile", sun.cloudsParent).SetLocalPosition({-215 * i, 0, 0});
  auto& player = engine::CreateObject("player");
  player.Add<Player>();
  player.SetPosition({1000, 50, 30});

  for (int second = 0; second < 20; ++second) {
    Pass(1);
    float first = 1e9f, last = -1e9f;
    for (auto* tile : sun.cloudsParent->Children()) {
      first = std::min(first, tile->Position().x - 1000);
      last = std::max(last, tile->Position().x - 1000);
    }
    EXPECT_NEAR(last - first, 645, 0.5f) << "without gaps";
    // The foremost tile stays less than about one tile's width ahead of the player.
    EXPECT_LT(last, 216);
    EXPECT_GE(last, 0);
  }
  EXPECT_NEAR(sun.cloudsParent->LocalPosition().x, 1200, 2) << "60 units a second at the speed 1";
  EXPECT_NEAR(follower.Position().z, 30, 0.001f);
  // The clouds hang below the sun's object but must not tilt with it.
  EXPECT_GT(follower.Up().y, 0.999f);
}

TEST_F(Sun, DaysGetShorterWithEachSurvivedDay) {
  struct : Survival {
    float days = 0;
    float survivedTime() override { return days; }
  } survival;
  auto& sun = Make<SunControllerProgressiveSurvival>();
  Frame();
  EXPECT_FLOAT_EQ(sun.dayStartTime, 0.25f);
  // Only whole days count: two days at 0.025 each move the start from 0.25 to 0.3. Five days give
  // the limit of 0.375.
  survival.days = 2.7f;
  Frame();
  EXPECT_FLOAT_EQ(sun.dayStartTime, 0.3f);
  EXPECT_FLOAT_EQ(sun.dayComingTime, 0.25f);
  EXPECT_FLOAT_EQ(sun.nightStartTime, 0.866f);
  EXPECT_FLOAT_EQ(sun.nightComingTime, 0.75f);
  survival.days = 9;
  Frame();
  EXPECT_FLOAT_EQ(sun.dayStartTime, 0.375f) << "from the fifth day on, days stay the same";
  survival.days = 0;
  // The times are worked out anew from the number of days, so they also go back.
  Frame();
  EXPECT_FLOAT_EQ(sun.dayStartTime, 0.25f);
}
}  // namespace
