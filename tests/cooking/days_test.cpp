// Whole days in the real kitchen, played by taps alone.
#include "tests/cooking/cook.h"

namespace {

using Days = KitchenTest;

struct Played {
  int won = 0;
  std::vector<bool> days;
};

Played Play(Cook cook, int days, bool spends) {
  Played played;
  for (int day = 1; day <= days; ++day) {
    played.days.push_back(cook.PlayDay().GoalReached());
    played.won += played.days.back();
    if (spends) Cook::Spend();
  }
  return played;
}

constexpr Cook Practised, Beginner{1.5f, 1};

TEST_F(Days, ABeginnerWinsTheFirstAndLosesTheFifthIfHeBuysNothing) {
  const auto days = Play(Beginner, 5, false).days;
  EXPECT_TRUE(days[0]);
  EXPECT_FALSE(days[4]);
}

TEST_F(Days, WhoSpendsWhatHeEarnsKeepsUp) { EXPECT_GE(Play(Practised, 30, true).won, 20); }

TEST_F(Days, WhoBuysNothingFallsBehind) {
  const auto days = Play(Practised, 12, false).days;
  EXPECT_TRUE(days[0]);
  EXPECT_EQ(std::count(days.begin() + 5, days.end(), true), 0);
}

// A longer run: DAYS=1000 ./test Days.*Stuck
TEST_F(Days, NobodyGetsStuck) {
  const char* days = std::getenv("DAYS");
  for (int day = 0; day < (days ? std::atoi(days) : 40); ++day) {
    Cook cook = Practised;
    cook.fumbles = day % 2;
    const auto wave = cook.PlayDay();
    EXPECT_LT(wave.timer, wave.timeLimit + 0.1f);
    Frame();
    EXPECT_FALSE(kitchen().Owner().GetInChildren<Cooking::Customer>());
    EXPECT_FALSE(kitchen().Owner().GetInChildren<Cooking::GameProduct>());
    EXPECT_TRUE(kitchen().worker->Queue().empty());
    Cook::Spend();
  }
}

TEST_F(Days, EachOfTheFirstTwentyBringsSomebodyNew) {
  auto& spawner = *kitchen().customerSpawner;
  for (int day = 2; day <= 20; ++day) EXPECT_TRUE(spawner.NewOn(day)) << "day " << day;
}

}  // namespace
