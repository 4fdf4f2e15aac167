// Tests of what only phones have: packages for real money, notifications, ads that the player can
// remove, and a server that keeps the player's coins.
#include "economy/ad_unlock_handler.h"
#include "economy/currency_shop_state.h"
#include "economy/local_notifications_manager.h"
#include "economy/publisher/coin_service.h"
#include "economy/publisher/platform.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "ports/soft_currency.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

// Records what the game asks of the phone. No test hands it to the game: that it exists is enough.
struct Phone : Tolvane::IPlatform {
  bool mayRemind = false;
  std::string openedBy;
  std::vector<std::string> bought, finished;
  std::vector<Tolvane::Reminder> reminders;
  int reminded = 0;

  bool ShowsAds() override { return true; }
  std::string PriceOf(const std::string& product) override {
    // An empty price means that the product isn't for sale, which leaves one paid package in the
    // shop.
    return product == "iap.1000" ? "0.99" : "";
  }
  bool Buy(const std::string& product) override {
    bought.push_back(product);
    return true;
  }
  void Finish(const std::string& purchase) override { finished.push_back(purchase); }
  bool MayRemind() override { return mayRemind; }
  void Remind(const std::vector<Tolvane::Reminder>& all) override {
    reminders = all;
    ++reminded;
  }
  std::string OpenedBy() override { return openedBy; }
  /// Returns the days from now until each retention notification, such as "30 7 3 1 ".
  std::string Days() const {
    std::string days;
    // Rounding hides the moments that passed since scheduling: 259,199 seconds are 2.99999 days
    // and count as 3. Other reminders, such as those for chests, are left out.
    for (const auto& reminder : reminders)
      if (reminder.callbackData.starts_with("retention."))
        days += engine::Join(std::lround((reminder.time - engine::Clock::UtcNow()) / 86400), " ");
    return days;
  }
};

/// Writes the store to disk, and runs the game for a moment.
void FlushAndPass() {
  // The flush comes first, because the game acts on some changes, such as finishing a purchase,
  // after they are on disk.
  engine::Store::Flush();
  Pass(1.2);
}
int Coins() { return SoftCurrency::get().GetSoftCurrency(); }

// The phone is a member, so it exists before a test calls Start and keeps its records through
// CloseAndStart.
struct PhoneTest : StoreTest {
  Phone phone;
};

TEST_F(PhoneTest, ABoughtCoinPackageIsGivenOnce) {
  EXPECT_FALSE(Tolvane::NativeMsgReceiver::OnPaid("iap.1000", "first"))
      << "the game hasn't started yet";
  Start();
  const int before = Coins();
  Manager::Get<StateMachineManager>().PushState<States::CurrencyShopState>();
  Pass(0.1);
  auto& shop = *engine::FindFirst<States::CurrencyShopConnector>();
  ASSERT_EQ(shop.paidHolder->Children().size(), 1) << "the others have no price";
  std::string clicked;
  engine::FindFirst<States::CurrencyShopState>()->onPackageCliked.Add(
      shop, [&](const std::string& product) { clicked = product; });
  shop.paidHolder->GetInChildren<States::CurrencyPackage>()->buyButton->Click();
  EXPECT_EQ(clicked, "iap.1000");
  EXPECT_EQ(phone.bought, std::vector<std::string>{"iap.1000"});
  EXPECT_EQ(Coins(), before) << "the player may still cancel the payment";

  // The same purchase arrives twice. Both calls return true, but the coins rise by 1000 just once,
  // because the purchase is recognised by its second argument.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Tolvane::NativeMsgReceiver::OnPaid("iap.1000", "first"));
    EXPECT_EQ(Coins(), before + 1000);
  }
  EXPECT_TRUE(phone.finished.empty()) << "a killed game would have forgotten it";
  FlushAndPass();
  EXPECT_FALSE(phone.finished.empty());
  // Together with the first package this makes 1000 + 10000 = 11000. A payment without a product
  // is refused and adds nothing.
  EXPECT_TRUE(Tolvane::NativeMsgReceiver::OnPaid("iap.10000", "second"));
  EXPECT_FALSE(Tolvane::NativeMsgReceiver::OnPaid("", "third"));
  EXPECT_EQ(Coins(), before + 11000);
  // The purchase must still be known after a restart, so that a repeated message is accepted
  // without paying out again.
  CloseAndStart();
  EXPECT_TRUE(Tolvane::NativeMsgReceiver::OnPaid("iap.10000", "second"));
  EXPECT_EQ(Coins(), before + 11000);
}

TEST_F(PhoneTest, NotificationsAreScheduledForAPlayerWhoStaysAway) {
  Start();
  auto& reminders = Manager::Get<Common::Managers::LocalNotificationsManager>();
  EXPECT_EQ(phone.reminded, 0) << "not before the player has allowed notifications";
  // Scheduled while reminders are still forbidden. It must be kept and handed to the phone as soon
  // as the permission is there.
  reminders.ScheduleLocalNotification("chest.1", "", "Full!", engine::Clock::UtcNow() + 1000);
  phone.mayRemind = true;
  Pass(0.5);
  EXPECT_EQ(phone.reminded, 1);
  EXPECT_EQ(phone.Days(), "30 7 3 1 ");
  EXPECT_EQ(phone.reminders.back().callbackData, "chest.1");

  // The player came back through the three-day notification, so those for 3 and 1 days are dropped
  // and those for 30 and 7 stay.
  phone.openedBy = "retention.3d";
  CloseAndStart();
  EXPECT_EQ(phone.Days(), "30 7 ")
      << "the opened notification and the earlier ones aren't repeated";
  EXPECT_EQ(phone.reminders.front().callbackData, "chest.1") << "still to come";
  // The argument is a prefix: "chest." cancels "chest.1" and leaves the retention notifications
  // alone.
  Manager::Get<Common::Managers::LocalNotificationsManager>().CancelNotifications("chest.");
  Pass(0.1);
  EXPECT_FALSE(phone.reminders.front().callbackData.starts_with("chest."));
  EXPECT_EQ(phone.Days(), "30 7 ");
}

TEST_F(PhoneTest, WatchingEnoughVideosRemovesTheAds) {
  // Must be set before Start, so that the game begins with two videos left to watch.
  engine::Store::Set("ads.adsleft", 2);
  Start();
  auto& handler = Manager::Get<AdUnlockHandler>();
  handler.TryToUnlockAds();
  // The offer has to be open again in the second round, so the first video must lead to the next
  // offer without another call of TryToUnlockAds. No answer is sent here; the click alone counts
  // as a watched video.
  for (int i = 0; i < 2; ++i) {
    Pass(0.1);
    EXPECT_FALSE(handler.IsAdsFree());
    auto* offer = engine::FindFirst<States::WatchXAdsPopUpStateConnector>();
    ASSERT_TRUE(offer);
    offer->unlockButton->Click();
  }
  Pass(0.1);
  EXPECT_TRUE(handler.IsAdsFree());
  EXPECT_EQ(engine::Store::GetInt("numberOfWatchedRewardedAds"), 2);
  EXPECT_TRUE(States::IsPlaying());
}

/// A coin server that collects the reports. The test answers them through `answers`.
struct Service : CoinService {
  bool there = true;
  std::vector<CurrencyDiff> reports;
  std::vector<Confirmed> answers;
  bool IsThere() override { return there; }
  void Report(const CurrencyDiff& change, const Confirmed& confirmed) override {
    reports.push_back(change);
    // Kept so that a test can answer late, twice or not at all. The answer at an index belongs to
    // the report at the same index until the test clears the answers.
    answers.push_back(confirmed);
  }
};

TEST_F(PhoneTest, EachChangeOfCoinsIsReportedToTheServerOnce) {
  Start();
  // Brings the balance to exactly 40 while no server exists. Once there is one, these coins are
  // reported as a single change of 40.
  SoftCurrency::get().OnSoftCurrencyChange(40 - Coins());
  EXPECT_FALSE(engine::Store::Has("queue_currency_diffs")) << "without a server nothing is queued";
  Service service;
  FlushAndPass();
  FlushAndPass();
  ASSERT_EQ(service.reports.size(), 1);
  EXPECT_EQ(service.reports[0].change, 40);
  // Both changes happen while the first report is unanswered. They wait, and are later sent as one
  // change of 5 - 3 = 2.
  SoftCurrency::get().OnSoftCurrencyChange(5);
  SoftCurrency::get().OnSoftCurrencyChange(-3);
  FlushAndPass();
  EXPECT_EQ(service.reports.size(), 1) << "one after the other";
  // After this time the report is sent again under the same id, by which a server can tell a
  // repetition from a new change.
  Pass(CoinQueue::SecondsToAnswer);
  ASSERT_EQ(service.reports.size(), 2);
  EXPECT_EQ(service.reports[1].id, service.reports[0].id) << "no answer, so again";

  // The game has 40 + 5 - 3 = 42 coins, of which the server knows 40. Its answer of 100 adds the
  // other 60, and the unreported 2 stay: 102.
  service.answers[1](100);  // the server's balance includes 60 coins from another device
  EXPECT_EQ(Coins(), 102);
  FlushAndPass();
  FlushAndPass();
  ASSERT_EQ(service.reports.size(), 3);
  EXPECT_EQ(service.reports[2].change, 2);
  // This callback belongs to the first sending of a report that has been confirmed since, so it
  // must not change the balance again.
  service.answers[0](100);
  EXPECT_EQ(Coins(), 102) << "an old answer";

  // The report of 2 is still unanswered when the game closes. It must survive the restart with its
  // id. From here on, the first answer belongs to the fourth report.
  service.answers.clear();
  CloseAndStart();
  FlushAndPass();
  ASSERT_EQ(service.reports.size(), 4);
  EXPECT_EQ(service.reports[3].id, service.reports[2].id);
  service.there = false;
  // An answer without a balance confirms the report and leaves the coins at 102, so the change of
  // -2 leads to 100.
  service.answers[0]({});
  SoftCurrency::get().OnSoftCurrencyChange(-2);
  service.there = true;
  FlushAndPass();
  FlushAndPass();
  EXPECT_EQ(service.reports.back().change, -2) << "a change from the time without the server";
  EXPECT_EQ(Coins(), 100);
}

}  // namespace
