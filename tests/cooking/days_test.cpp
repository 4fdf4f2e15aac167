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

/// Watches a day for a guest or a cook who gets nowhere. It must look during the day, since the end
/// of a day clears the kitchen.
class StuckWatch {
 public:
  void Look() {
    using namespace Cooking;
    auto& kitchen = WorkController::Current();
    const double now = engine::Clock::Time();
    for (Customer* guest : kitchen.Owner().GetAllInChildren<Customer>()) {
      auto seen = std::ranges::find_if(guests_, [&](auto& one) { return one.guest == guest; });
      if (seen == guests_.end()) seen = guests_.insert(seen, {guest, guest->status(), now});
      if (seen->status != guest->status()) *seen = {guest, guest->status(), now};
      const double patience = guest->HasOrdered() ? guest->timer().duration : 0;
      if (now - seen->since > patience + Longest)
        stuck = engine::Join("a guest with status ", int(guest->status()));
    }
    Worker& cook = *kitchen.worker;
    // The cook forgets this callback when he uses something.
    if (cook.Queue().empty() || !cook.onInteraction) cookProgressed_ = now;
    cook.onInteraction = [](engine::Object&) {};
    if (now - cookProgressed_ > Longest) stuck = "the cook";
  }

  std::string stuck;

 private:
  static constexpr double Longest = 15;  // seconds that a walk, a meal or a stove may take
  struct Seen {
    engine::Ref<Cooking::Customer> guest;
    Cooking::Customer::Status status;
    double since;
  };
  std::vector<Seen> guests_;
  double cookProgressed_ = 0;
};

// A longer run: DAYS=1000 ./test Days.*Stuck
TEST_F(Days, NobodyGetsStuck) {
  const char* days = std::getenv("DAYS");
  for (int day = 0; day < (days ? std::atoi(days) : 40); ++day) {
    Cook cook = Practised;
    cook.fumbles = day % 2;
    StuckWatch watch;
    const auto wave = cook.PlayDay([&] { watch.Look(); });
    ASSERT_EQ(watch.stuck, "") << "day " << day;
    EXPECT_LT(wave.timer, wave.timeLimit + 0.1f);
    Cook::Spend();
  }
}

TEST_F(Days, EachOfTheFirstTwentyBringsSomebodyNew) {
  auto& spawner = *kitchen().customerSpawner;
  for (int day = 2; day <= 20; ++day) EXPECT_TRUE(spawner.NewOn(day)) << "day " << day;
}

}  // namespace
