// Tests of the rules for a cooking day and of a kitchen's saved data, without a kitchen scene.
#include "cooking/game_product.h"
#include "cooking/wave.h"
#include "cooking/work_data.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "tests/framework/services.h"

namespace {

using namespace Cooking;

// Each test gets fresh services and one dish. The members below are built before the constructor
// body runs, so the body can already set up the pizza.
struct CookingRules : ServicesTest {
  CookingRules() {
    Add<Gameplay::ModelManager>();
    Start();
    pizza.baseWaitTime = 40;
    // The key is static and one test changes it, so it is set again for each test.
    WorkData::currentKey = "modes.kitchen";
  }
  Wave Day(int prestige, int intensity) {
    return WaveGenerator{settings, prestige, intensity, {&pizza}, {}, 1.5f}.GenerateWave();
  }
  Common::Managers::CookingModule settings;  // with the default values
  GameProduct& pizza = engine::CreateObject("Pizza").Add<GameProduct>();
};

TEST_F(CookingRules, GuestsGoalsAndRewardsGrowWithPrestige) {
  // The goals fit 100 + 50 per prestige level + 10 per intensity: level 5 with intensity 4 gives
  // 100 + 250 + 40 = 390. The last row shows the cap, as level 999 would otherwise give 50050. The
  // bonus is half the goal.
  const struct {
    int prestige, intensity;
    std::size_t customers;
    float seconds;
    int goal, bonus;
    float fame;
  } days[] = {{1, 0, 3, 90, 150, 75, 2},        {3, 0, 4, 120, 250, 125, 2},
              {5, 0, 4, 120, 350, 175, 4},      {5, 4, 5, 120, 390, 195, 4},
              {99, 0, 10, 300, 5050, 2525, 50}, {999, 0, 10, 300, 10000, 5000, 100}};
  for (const auto& day : days) {
    const Wave wave = Day(day.prestige, day.intensity);
    SCOPED_TRACE(engine::Join("level ", day.prestige, ", intensity ", day.intensity));
    EXPECT_EQ(wave.customers.size(), day.customers);
    EXPECT_FLOAT_EQ(wave.timeLimit, day.seconds);
    EXPECT_EQ(wave.bonusGoal.moneyRequired, day.goal);
    EXPECT_EQ(wave.bonusGoal.bonusMoney, day.bonus);
    EXPECT_EQ(wave.bonusGoal.bonusPrestige, day.fame);
    float before = 0;
    for (const auto& customer : wave.customers) {
      const float pause = customer.spawnTime - before;
      // Spawn times count from the start of the day, so 0 in before marks the first guest, who
      // comes after exactly 2 seconds.
      EXPECT_TRUE(before == 0 ? pause == 2 : pause >= 0.94f && pause <= 4.76f) << pause;
      before = customer.spawnTime;
      // With intensity 4 a guest waits 1.5 * (40 + 12) = 78 seconds.
      EXPECT_FLOAT_EQ(customer.waitTime, 1.5f * (40 + 3 * static_cast<float>(day.intensity)));
    }
  }
}

TEST_F(CookingRules, NewDishesAreOrderedFirst) {
  auto& soup = engine::CreateObject("Soup").Add<GameProduct>();
  auto& salad = engine::CreateObject("Salad").Add<GameProduct>();
  // One generated day could have the new dishes first by chance, so many are tried.
  for (int i = 0; i < 20; ++i) {
    const auto wave =
        WaveGenerator{settings, 1, 0, {&pizza, &soup, &salad}, {&soup, &salad}, 1}.GenerateWave();
    // A set leaves the order of the two free but fails if one dish comes twice.
    std::set<GameProduct*> first{wave.customers[0].product, wave.customers[1].product};
    EXPECT_EQ(first, (std::set<GameProduct*>{&soup, &salad}));
  }
}

TEST_F(CookingRules, DayEndsAtOnceIfNoDishCanBeOrdered) {
  const Wave wave = WaveGenerator{settings, 1, 0, {}, {}, 1}.GenerateWave();
  EXPECT_TRUE(wave.isDone());
}

TEST_F(CookingRules, PrestigePointsRaiseThePrestigeLevel) {
  const struct {
    float gain, left;
    // Points beyond a level are kept: 13 + 1 = 14 leaves 1 at level 2, though exactly 13 doesn't
    // raise the level yet. Then 1 + 31 = 32 leaves 17 at level 3.
    int level;
  } gains[] = {{12, 12, 1}, {1, 13, 1}, {1, 1, 2}, {31, 17, 3}};
  WorkData data;
  for (const auto& [gain, left, level] : gains) {
    data.SetPrestige(data.prestige() + gain);
    EXPECT_EQ(data.prestige(), left);
    EXPECT_EQ(data.prestigeLevel(), level);
  }
}

TEST_F(CookingRules, EachKitchenHasItsOwnSavedData) {
  WorkData data;
  data.SetMoney(5);
  data.UnlockDevice("pot");
  data.SetUpgradeLevel("pot", 3);
  data.SetPortionsLeft("tomato", 0);
  // The same object is used on, so its getters must look up the current key at each call.
  WorkData::currentKey = "12.5..-4";
  EXPECT_EQ(data.money(), 0);
  EXPECT_FALSE(data.IsDeviceUnlocked("pot"));
  EXPECT_EQ(data.GetUpgradeLevel("pot"), 0);
  EXPECT_EQ(data.PortionsLeft("tomato", 12), 12);
  WorkData::currentKey = "modes.kitchen";
  EXPECT_EQ(data.money(), 5);
  EXPECT_EQ(data.GetUpgradeLevel("pot"), 3);
  // A saved 0 is not the same as nothing saved, which would give the default of 12.
  EXPECT_EQ(data.PortionsLeft("tomato", 12), 0);
}

}  // namespace
