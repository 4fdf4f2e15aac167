// What a phone adds: a shop for money, reminders, advertisements to be rid of, and a service that
// keeps the player's coins.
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

struct Phone : Tolvane::IPlatform {
  bool mayRemind = false;
  std::string openedBy;
  std::vector<std::string> bought, finished;
  std::vector<Tolvane::Reminder> reminders;
  int reminded = 0;

  bool ShowsAds() override { return true; }
  std::string PriceOf(const std::string& product) override {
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
  /// How many days from now it would remind of the game: "30 7 3 1".
  std::string Days() const {
    std::string days;
    for (const auto& reminder : reminders)
      if (reminder.callbackData.starts_with("retention."))
        days += engine::Join(std::lround((reminder.time - engine::Clock::UtcNow()) / 86400), " ");
    return days;
  }
};

/// Waits for the disk, and goes on for a moment.
void Written() {
  engine::Store::Flush();
  Pass(1.2);
}
int Coins() { return SoftCurrency::get().GetSoftCurrency(); }

struct PhoneTest : StoreTest {
  Phone phone;
};

TEST_F(PhoneTest, WhatIsPaidForIsGivenOnce) {
  EXPECT_FALSE(Tolvane::NativeMsgReceiver::OnPaid("iap.1000", "first")) << "no purse yet";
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
  EXPECT_EQ(Coins(), before) << "he may still say no";

  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Tolvane::NativeMsgReceiver::OnPaid("iap.1000", "first"));
    EXPECT_EQ(Coins(), before + 1000);
  }
  EXPECT_TRUE(phone.finished.empty()) << "a killed game would have forgotten it";
  Written();
  EXPECT_FALSE(phone.finished.empty());
  EXPECT_TRUE(Tolvane::NativeMsgReceiver::OnPaid("iap.10000", "second"));
  EXPECT_FALSE(Tolvane::NativeMsgReceiver::OnPaid("", "third"));
  EXPECT_EQ(Coins(), before + 11000);
  CloseAndStart();
  EXPECT_TRUE(Tolvane::NativeMsgReceiver::OnPaid("iap.10000", "second"));
  EXPECT_EQ(Coins(), before + 11000);
}

TEST_F(PhoneTest, RemindsWhoStaysAway) {
  Start();
  auto& reminders = Manager::Get<Common::Managers::LocalNotificationsManager>();
  EXPECT_EQ(phone.reminded, 0) << "not without the player's leave";
  reminders.ScheduleLocalNotification("chest.1", "", "Full!", engine::Clock::UtcNow() + 1000);
  phone.mayRemind = true;
  Pass(0.5);
  EXPECT_EQ(phone.reminded, 1);
  EXPECT_EQ(phone.Days(), "30 7 3 1 ");
  EXPECT_EQ(phone.reminders.back().callbackData, "chest.1");

  phone.openedBy = "retention.3d";
  CloseAndStart();
  EXPECT_EQ(phone.Days(), "30 7 ") << "he knows the others";
  EXPECT_EQ(phone.reminders.front().callbackData, "chest.1") << "still to come";
  Manager::Get<Common::Managers::LocalNotificationsManager>().CancelNotifications("chest.");
  Pass(0.1);
  EXPECT_FALSE(phone.reminders.front().callbackData.starts_with("chest."));
  EXPECT_EQ(phone.Days(), "30 7 ");
}

TEST_F(PhoneTest, AdvertisementsEndAfterSomeRewards) {
  engine::Store::Set("ads.adsleft", 2);
  Start();
  auto& handler = Manager::Get<AdUnlockHandler>();
  handler.TryToUnlockAds();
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

/// Answers when the test wants it.
struct Service : CoinService {
  bool there = true;
  std::vector<CurrencyDiff> reports;
  std::vector<Confirmed> answers;
  bool IsThere() override { return there; }
  void Report(const CurrencyDiff& change, const Confirmed& confirmed) override {
    reports.push_back(change);
    answers.push_back(confirmed);
  }
};

TEST_F(PhoneTest, AServiceHearsOfEachCoinOnce) {
  Start();
  SoftCurrency::get().OnSoftCurrencyChange(40 - Coins());
  EXPECT_FALSE(engine::Store::Has("queue_currency_diffs")) << "nobody asks for it";
  Service service;
  Written();
  Written();
  ASSERT_EQ(service.reports.size(), 1);
  EXPECT_EQ(service.reports[0].change, 40);
  SoftCurrency::get().OnSoftCurrencyChange(5);
  SoftCurrency::get().OnSoftCurrencyChange(-3);
  Written();
  EXPECT_EQ(service.reports.size(), 1) << "one after the other";
  Pass(CoinQueue::SecondsToAnswer);
  ASSERT_EQ(service.reports.size(), 2);
  EXPECT_EQ(service.reports[1].id, service.reports[0].id) << "no answer, so again";

  service.answers[1](100);  // 60 of another machine
  EXPECT_EQ(Coins(), 102);
  Written();
  Written();
  ASSERT_EQ(service.reports.size(), 3);
  EXPECT_EQ(service.reports[2].change, 2);
  service.answers[0](100);
  EXPECT_EQ(Coins(), 102) << "an old answer";

  service.answers.clear();
  CloseAndStart();
  Written();
  ASSERT_EQ(service.reports.size(), 4);
  EXPECT_EQ(service.reports[3].id, service.reports[2].id);
  service.there = false;
  service.answers[0]({});
  SoftCurrency::get().OnSoftCurrencyChange(-2);
  service.there = true;
  Written();
  Written();
  EXPECT_EQ(service.reports.back().change, -2) << "of the time without it";
  EXPECT_EQ(Coins(), 100);
}

}  // namespace
