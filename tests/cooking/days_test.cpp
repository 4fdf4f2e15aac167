// Plays whole days in the kitchen with simulated taps.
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

TEST_F(Days, SlowCookWinsTheFirstDayButLosesTheFifthWithoutUpgrades) {
  const auto days = Play(Beginner, 5, false).days;
  EXPECT_TRUE(days[0]);
  EXPECT_FALSE(days[4]);
}

TEST_F(Days, FastCookWinsMostDaysIfHeBuysUpgrades) { EXPECT_GE(Play(Practised, 30, true).won, 20); }

TEST_F(Days, FastCookLosesLaterDaysWithoutUpgrades) {
  const auto days = Play(Practised, 12, false).days;
  EXPECT_TRUE(days[0]);
  EXPECT_EQ(std::count(days.begin() + 5, days.end(), true), 0);
}

/// Detects a guest or a cook who makes no progress for too long. Look must be called during the
/// day, because the kitchen is cleared at its end.
class StuckWatch {
 public:
  void Look() {
    using namespace Cooking;
    auto& kitchen = WorkController::Current();
    const double now = engine::Clock::Time();
    for (Customer* guest : kitchen.Owner().GetAllInChildren<Customer>()) {
      auto entry = std::ranges::find_if(guests_, [&](auto& known) { return known.guest == guest; });
      if (entry == guests_.end()) entry = guests_.insert(entry, {guest, guest->status(), now});
      if (entry->status != guest->status()) *entry = {guest, guest->status(), now};
      const double patience = guest->HasOrdered() ? guest->timer().duration : 0;
      if (now - entry->since > patience + MaxStepTime)
        stuck = engine::Join("a guest with status ", int(guest->status()));
    }
    Worker& cook = *kitchen.worker;
    // The worker clears this callback whenever he uses an object, so a cleared one means progress.
    if (cook.Queue().empty() || !cook.onInteraction) cookProgressed_ = now;
    cook.onInteraction = [](engine::Object&) {};
    if (now - cookProgressed_ > MaxStepTime) stuck = "the cook";
  }

  std::string stuck;

 private:
  static constexpr double MaxStepTime = 15;  // seconds that a walk, a meal or a stove may take
  struct Seen {
    engine::Ref<Cooking::Customer> guest;
    Cooking::Customer::Status status;
    double since;
  };
  std::vector<Seen> guests_;
  double cookProgressed_ = 0;
};

// For a longer run: DAYS=1000 ./test Days.*Stuck
TEST_F(Days, GuestsAndCookNeverGetStuck) {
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

TEST_F(Days, EachOfTheFirstTwentyDaysBringsANewGuest) {
  auto& spawner = *kitchen().customerSpawner;
  for (int day = 2; day <= 20; ++day) EXPECT_TRUE(spawner.NewOn(day)) << "day " << day;
}

}  // namespace
