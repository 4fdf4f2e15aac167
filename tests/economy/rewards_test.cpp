// Tests of rewarded videos, the popups that offer them, the coin shop and the tickets, in the whole
// game.
#include <regex>

#include "economy/ad_for_respawn_state.h"
#include "economy/ad_unlock_handler.h"
#include "economy/currency_shop_state.h"
#include "economy/free_reward.h"
#include "economy/publisher/ad_manager.h"
#include "economy/publisher/platform.h"
#include "economy/publisher/rm.h"
#include "economy/publisher/treasure_box.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "framework/config/model_manager.h"
#include "framework/devtools/developer_mode.h"
#include "player/inventory/tickets_manager.h"
#include "ports/advertising.h"
#include "ports/daily_chest.h"
#include "ports/soft_currency.h"
#include "ports/survival.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using States::CurrencyShopState, States::WatchXAdsPopUpState;
using Tolvane::NativeMsgReceiver;

/// A platform that collects the requests for rewarded videos. The test answers them.
struct Platform : Tolvane::IPlatform {
  // The ids of the requests, oldest first. A test passes one of them to NativeMsgReceiver to
  // answer that request.
  std::vector<std::string> requests;
  bool reachable = true;
  bool ShowRewardedVideoAd(const std::string& request) override {
    requests.push_back(request);
    // False stands for a video that can't be shown, which makes the game report an error instead
    // of waiting for an answer.
    return reachable;
  }
};

// Counts how requests end. The callbacks hold a pointer to the counter, so it must live as long as
// its requests can be answered.
struct Counter {
  int yes = 0, no = 0, errors = 0;
  void Ask() {
    RM::PostReward(
        "Test", [this](bool granted) { ++(granted ? yes : no); }, [this] { ++errors; });
  }
};

struct Rewards : EngineTest {};

TEST_F(Rewards, RewardsAreGrantedAtOnceOnADesktop) {
  Counter counter;
  // No platform exists here, so the callback runs before Ask returns.
  counter.Ask();
  EXPECT_EQ(counter.yes, 1);
}

TEST_F(Rewards, AnAnswerToARewardRequestCountsOnceAndOnlyForTheLatestRequest) {
  Platform platform;
  Counter first, second;
  first.Ask();
  second.Ask();
  // The second request has replaced the first, so the first id is already unknown although nobody
  // has answered yet.
  EXPECT_FALSE(NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[0])) << "too late";
  EXPECT_EQ(first.yes + second.yes, 0);
  EXPECT_TRUE(NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[1]));
  // Answering uses the id up, so a repeated message can't grant a second reward.
  EXPECT_FALSE(NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[1]));
  EXPECT_EQ(second.yes, 1);
  second.Ask();
  EXPECT_TRUE(NativeMsgReceiver::OnRewardedVideoAdRefused(platform.requests[2]));
  EXPECT_EQ(second.no, 1);

  // The error callback runs at once and the request is dropped. A success that still arrives for
  // it counts for nothing.
  platform.reachable = false;
  second.Ask();
  EXPECT_EQ(second.errors, 1);
  EXPECT_FALSE(NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[3]));
  EXPECT_EQ(second.yes, 1);
}

TEST_F(Rewards, NativeMessagesRunTheHandlerOfTheirKey) {
  Platform platform;
  Counter counter;
  counter.Ask();
  const std::string id = platform.requests[0];
  // The id has the form of a UUID in lowercase: 8 + 3 * 4 + 12 = 32 hex digits with four hyphens.
  EXPECT_TRUE(std::regex_match(id, std::regex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"))) << id;
  EXPECT_FALSE(NativeMsgReceiver::OnRewardedVideoAdSuccess(""));
  EXPECT_TRUE(NativeMsgReceiver::OnRewardedVideoAdSuccess(id));
  EXPECT_FALSE(NativeMsgReceiver::HasEvent(id)) << "answered requests don't pile up";

  std::string heard;
  const auto listen = [&](const std::string& key) { heard += key; };
  // An empty key and a key that is already taken are refused, so one handler can't silently
  // replace another.
  EXPECT_FALSE(NativeMsgReceiver::AddEvent("", listen));
  EXPECT_TRUE(NativeMsgReceiver::AddEvent("a", listen));
  EXPECT_FALSE(NativeMsgReceiver::AddEvent("a", listen));
  // Both kinds of message reach the same handler and pass it the key, hence "aa" at the end.
  // Unlike a reward request, this handler stays until it is removed.
  EXPECT_TRUE(NativeMsgReceiver::OnBannerAdSuccess("a"));
  EXPECT_TRUE(NativeMsgReceiver::OnFullScreeAdSuccess("a"));
  EXPECT_TRUE(NativeMsgReceiver::RemoveEvent("a"));
  EXPECT_FALSE(NativeMsgReceiver::OnBannerAdSuccess("a"));
  EXPECT_EQ(heard, "aa");
}

TEST_F(Rewards, TheAppStoreDecidesWhichFullScreenAdIsRequested) {
  EXPECT_FALSE(Advertising::get().ShowDue()) << "there is none";
  struct Phone : Tolvane::IPlatform {
    std::string asked;
    // The comma operator notes the call and then returns true, so that the ad counts as shown.
    bool ShowInterstitialAd() override { return asked += "page ", true; }
    bool ShowInterstitialAd2() override { return asked += "page2 ", true; }
    // Throws so that the test fails if ShowBox asks the platform for a box under the current
    // setting.
    bool BaoXiang() override { throw std::runtime_error("no line"); }
  } phone;
  EXPECT_TRUE(Advertising::get().ShowDue());
  // Without a setting the second kind of page is requested. After Hw, followed by an unknown name,
  // it is the first kind.
  AutoAdSettings::Receiver("SetPlatform Hw");
  AutoAdSettings::Receiver("SetPlatform Nobody");
  EXPECT_TRUE(Advertising::get().ShowDue());
  EXPECT_FALSE(ADManager::ShowBox());
  // Choosing a store must not request an ad by itself, so the list below still has two entries.
  AutoAdSettings::Receiver("SetPlatform Vivo");
  EXPECT_EQ(phone.asked, "page2 page ");
}

/// Runs the whole game, and opens and presses the popups and the coin shop.
struct CoinsAndRewards : GameTest {
  // Starts without coins, so that the tests can compare the balance with plain numbers.
  CoinsAndRewards() { Coins(0); }
  static StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }
  template <class Screen>
  static bool OnTop() {
    return Screens().IsCurrentStateA<Screen>();
  }
  template <class Connector>
  static Connector& View() {
    // A missing screen ends the test with a readable message instead of a null pointer in the
    // middle of a click.
    auto* view = engine::FindFirst<Connector>();
    if (!view) throw std::runtime_error("The screen isn't open");
    return *view;
  }
  static int Coins() { return SoftCurrency::get().GetSoftCurrency(); }
  // There is no setter for the balance, so the difference is applied: from 40 to 321 it is a
  // change of 281.
  static void Coins(int number) { SoftCurrency::get().OnSoftCurrencyChange(number - Coins()); }
  void Press(engine::Button& button) {
    button.Click();
    // Gives the screens time to react. Tests that need two clicks in one frame call Click
    // themselves.
    Play::Pass(0.1);
  }
  void OpenShop() {
    Screens().PushState<CurrencyShopState>();
    Play::Pass(0.1);
  }
  void PressPackage() {
    Press(*View<States::CurrencyShopConnector>()
               .packageHolder->GetInChildren<States::CurrencyPackage>()
               ->buyButton);
  }
  void Offer(bool immediately = false) {
    auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
    // If true, the video is requested as soon as the popup opens, without a press on its button.
    offer->immediatelyAd = immediately;
    offer->onSuccess = [this](bool granted) { ++(granted ? yes : no); };
    Screens().PushState<WatchXAdsPopUpState>(offer);
    Play::Pass(0.1);
  }
  // The totals run on through a test, so a second accepted offer makes 2 and not 1.
  int yes = 0, no = 0;
};

TEST_F(CoinsAndRewards, AnAcceptedRewardIsGivenOnceAndClosesThePopup) {
  Offer();
  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  EXPECT_EQ(yes, 1);
  EXPECT_TRUE(States::IsPlaying());
  Offer(true);
  EXPECT_EQ(yes, 2);
  EXPECT_TRUE(States::IsPlaying());
  Offer();
  // Leaving the popup is no answer: neither counter moves, and the total stays at 2.
  Press(*View<States::WatchXAdsPopUpStateConnector>().returnButton);
  EXPECT_EQ(yes + no, 2);
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(CoinsAndRewards, ARewardIsGrantedIfNoAnswerComesWithinFiveSeconds) {
  Platform platform;
  // The platform takes the request, but the test doesn't answer it. After about 4.6 seconds the
  // popup still waits; after 5.6 the reward is granted.
  Offer(true);
  Play::Pass(4.5);
  EXPECT_TRUE(OnTop<WatchXAdsPopUpState>());
  Play::Pass(1);
  EXPECT_EQ(yes, 1);
  EXPECT_TRUE(States::IsPlaying());
  Offer();
  // A late answer to the first request must not pay for the popup that is open now, which hasn't
  // requested a video yet.
  NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[0]);
  EXPECT_EQ(yes, 1) << "the answer was for the first request";
  EXPECT_TRUE(OnTop<WatchXAdsPopUpState>());

  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  // A refusal is passed on as false but leaves the popup open, unlike a granted reward.
  NativeMsgReceiver::OnRewardedVideoAdRefused(platform.requests[1]);
  Play::Pass(0.1);
  EXPECT_EQ(no, 1);
  EXPECT_TRUE(OnTop<WatchXAdsPopUpState>()) << "the player may try again";
  EXPECT_TRUE(View<States::WatchXAdsPopUpStateConnector>().mainWindow->Active());
}

TEST_F(CoinsAndRewards, TheCoinShopGivesFreePackagesUntilNoneAreLeft) {
  OpenShop();
  auto& shop = View<States::CurrencyShopConnector>();
  EXPECT_EQ(shop.packageHolder->Children().size(), 1) << "nothing costs real money";
  // A separate PlayerPurchases sees the same stock as the shop, so the loop below can take exactly
  // what is there.
  const int stock = PlayerPurchases().GetVideoInformation().numberOfAds;
  auto& package = *shop.packageHolder->GetInChildren<States::CurrencyPackage>()->buyButton;
  for (int i = 1; i <= stock; ++i) {
    package.Click();
    package.Click();  // a second click in the same frame
    // Two clicks were made since the last frame, but the coins rise by 100 in each round: 100,
    // 200, 300 and so on.
    Play::Pass(0.1);
    EXPECT_EQ(Coins(), i * 100);
    ASSERT_TRUE(OnTop<CurrencyShopState>());
  }
  PressPackage();
  EXPECT_EQ(Coins(), stock * 100) << "there are none left";
  // With the stock gone, the shop shows the line about the next video.
  EXPECT_TRUE(shop.nextVideo->Owner().Active());
  Press(*shop.returnButton);
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(CoinsAndRewards, TheTreasureBoxOpensOnceADayIfPressedQuickly) {
  // Looks the box up anew each time, because the shop is closed and opened during the test. The
  // result is null if the shop has no box.
  auto box = [] {
    return View<States::CurrencyShopConnector>().Owner().GetInChildren<TreasureBoxManager>();
  };
  OpenShop();
  ASSERT_TRUE(box());
  const int prize = DailyChest::get().GetCurrentReward();
  // Twenty presses four seconds apart never fill the bar, because it loses more between them than
  // a press adds.
  for (int i = 0; i < 20; ++i) {
    box()->button->Click();
    Play::Pass(4);
  }
  EXPECT_EQ(Coins(), 0) << "the bar drains faster than that";

  Platform platform;
  auto press = [&] {
    // Presses five times a second until the full bar leads to a request. The limit of 60 ends the
    // loop if that doesn't happen.
    for (int i = 0; i < 60 && platform.requests.empty(); ++i) {
      box()->button->Click();
      Play::Pass(0.2);
    }
    ASSERT_EQ(platform.requests.size(), 1);
    // While a request waits for its answer, another press must not send a second one.
    box()->button->Click();
    EXPECT_EQ(platform.requests.size(), 1);
  };
  press();
  NativeMsgReceiver::OnRewardedVideoAdRefused(platform.requests[0]);
  EXPECT_EQ(Coins(), 0);
  // The loop in press runs while the list is empty, so the refused request has to go before the
  // bar is filled again.
  platform.requests.clear();
  press();
  // The shop is closed before the answer arrives. The prize must not depend on the screen that
  // asked for it.
  Press(*View<States::CurrencyShopConnector>().returnButton);
  NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[0]);
  EXPECT_EQ(Coins(), prize) << "although the shop was closed";
  OpenShop();
  EXPECT_FALSE(box()) << "until tomorrow";
  Press(*View<States::CurrencyShopConnector>().returnButton);
  // Moves the clock on by one day, 24 * 3600 = 86400 seconds, after which the box is back.
  engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + 86400);
  OpenShop();
  EXPECT_TRUE(box());
}

TEST_F(CoinsAndRewards, ChangingTheClockGivesNoExtraFreeCoinPackages) {
  PlayerPurchases packages;
  // The first value is the waiting time, 0 while nothing was taken. The second is the full stock,
  // which is compared with numberOfAds below.
  const auto [none, all] = packages.GetVideoInformation();
  EXPECT_EQ(none, 0);
  const double now = engine::Clock::UtcNow();
  auto take = [&] {
    // Takes packages of one coin until none are left, so the balance equals the number taken. The
    // limit of 100 keeps a stock that doesn't run out from hanging the test.
    for (int i = 0; i < 100 && packages.ViewVideoForCurrency(1); ++i) {
    }
  };
  take();
  const int whole = packages.GetVideoInformation().seconds;
  EXPECT_GT(whole, 0);
  // With the clock set back, the wait starts over at its full length. It neither ends at once nor
  // grows by the million seconds.
  engine::Clock::UseSteppedTime(now - 1'000'000);
  EXPECT_EQ(packages.GetVideoInformation().numberOfAds, 0) << "going back brings nothing";
  EXPECT_EQ(packages.GetVideoInformation().seconds, whole);
  // The full wait has now passed on the changed clock, so the stock is filled once more. Two full
  // stocks at one coin each give all * 2.
  engine::Clock::UseSteppedTime(now - 1'000'000 + whole);
  EXPECT_EQ(packages.GetVideoInformation().numberOfAds, all);
  take();
  EXPECT_EQ(Coins(), all * 2);
  // Jumps back and forth between times that the clock has already shown. None of them may fill the
  // stock again, not even the jump forward to now.
  for (const double paid : {now, now - 1'000'000, now, now - 1'000'000 + whole, now}) {
    engine::Clock::UseSteppedTime(paid);
    take();
    EXPECT_EQ(Coins(), all * 2) << "no time pays twice";
  }

  // Opening the shop writes nothing into the store.
  engine::Store::Delete("video.times.to.restore");
  // With the key deleted, any write by the shop would make it appear again.
  OpenShop();
  EXPECT_FALSE(engine::Store::Has("video.times.to.restore"));
}

TEST_F(CoinsAndRewards, OnlyDevelopersGetCoinsFromAKey) {
  Do("hold Digit3 0.1");
  EXPECT_EQ(Coins(), 0);
  Do("developer");
  Do("hold Digit3 0.1");
  EXPECT_EQ(Coins(), 10);
  Common::Managers::DeveloperModeBehaviour::get()->DeveloperOff();
}

TEST_F(CoinsAndRewards, RemovedAdsStayRemovedAfterARestart) {
  auto& handler = Manager::Get<AdUnlockHandler>();
  EXPECT_FALSE(handler.IsAdsFree());
  handler.SetNoAds(true);
  // Clears the flag in memory, so Init can't just find it there and has to restore it from what
  // SetNoAds kept.
  Manager::Get<Gameplay::ModelManager>().modulesContext.isAdsFree = false;
  handler.Init();  // as at the next start of the game
  EXPECT_TRUE(handler.IsAdsFree());
}

TEST_F(CoinsAndRewards, ARefusedVideoInTheCoinShopCanBeRequestedAgain) {
  Platform platform;
  OpenShop();
  PressPackage();
  // The newest request is the open one. The refusal opens a popup whose right button sends a new
  // request, so the next call of back() answers another id.
  NativeMsgReceiver::OnRewardedVideoAdRefused(platform.requests.back());
  Play::Pass(0.1);
  ASSERT_TRUE(OnTop<States::GenericPopupState>());
  Press(*View<States::GenericPopupStateConnector>().rightButton);
  NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests.back());
  Play::Pass(0.1);
  EXPECT_EQ(Coins(), 100);
  EXPECT_TRUE(OnTop<CurrencyShopState>());

  engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + 86400);
  Play::Pass(0.1);
  PressPackage();
  // Longer than the five seconds that a request waits. The missing answer counts as granted: 100 +
  // 100 = 200.
  Play::Pass(5.5);
  EXPECT_EQ(Coins(), 200) << "no answer counts as granted";
  EXPECT_TRUE(OnTop<CurrencyShopState>());
}

TEST_F(CoinsAndRewards, APurchaseWithTooFewCoinsOpensTheCoinShop) {
  Coins(40);
  int bought = 0, poor = 0, left = 0;
  auto buy = [&](int price, bool ownAnswer) {
    // With an action of its own for too few coins, the caller handles the case and no shop opens.
    // With an empty action the coin shop opens, and the last action runs once the player leaves
    // it.
    SoftCurrency::get().TryToBuySomething(
        price, [&] { ++bought; }, ownAnswer ? [&] { ++poor; } : SoftCurrency::Action(),
        [&] { ++left; });
    Play::Pass(0.1);
  };
  buy(41, true);
  EXPECT_EQ(poor, 1);
  EXPECT_TRUE(States::IsPlaying());
  buy(41, false);
  EXPECT_TRUE(OnTop<CurrencyShopState>());
  Press(*View<States::CurrencyShopConnector>().returnButton);
  EXPECT_EQ(left, 1);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(Coins(), 40);
  // A price equal to the balance can be paid: 40 - 40 = 0.
  buy(40, false);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(Coins(), 0);
}

TEST_F(CoinsAndRewards, TheCoinShopClosesOnceThePlayerHasEnoughCoins) {
  Coins(40);
  int back = 0;
  SoftCurrency::get().TryToBuySomething(
      130, [] {}, {}, [&] { ++back; });
  Play::Pass(0.1);
  // The free package brings 40 + 100 = 140, enough for the price of 130, so the shop closes by
  // itself. The purchase isn't made on its own: all 140 coins are still there.
  PressPackage();
  EXPECT_EQ(back, 1) << "the player has enough coins now";
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(Coins(), 140);
  SoftCurrency::get().TryToBuySomething(-5, [] {});
  // Taking more than there is leaves 0, not 140 - 200 = -60.
  SoftCurrency::get().OnSoftCurrencyChange(-200);
  EXPECT_EQ(Coins(), 0);
}

TEST_F(CoinsAndRewards, EachFreeRewardHasItsOwnCooldown) {
  int given = 0;
  // Until a platform exists, the reward is granted within the call, so a count that doesn't change
  // means the cooldown held it back.
  auto take = [&](const char* reward) { FreeReward::Take(reward, [&] { ++given; }); };
  take("One");
  take("One");
  EXPECT_EQ(given, 1);
  take("Another");
  EXPECT_EQ(given, 2) << "each kind waits for itself";
  // Half of the 60-second cooldown, so the filled part is about 0.5. The 31 seconds further down
  // bring it to 61 and complete it.
  Play::Pass(30);
  EXPECT_NEAR(FreeReward::UpdateFilled("One"), 0.5f, 0.05f);
  take("One");
  EXPECT_EQ(given, 2);
  Play::Pass(31);
  EXPECT_EQ(FreeReward::UpdateFilled("One"), 1);
  Platform platform;
  // The request is still open here. The cooldown starts with the granted reward, so a video that
  // isn't watched costs the player no waiting time.
  take("One");
  EXPECT_EQ(FreeReward::UpdateFilled("One"), 1) << "without a reward there is no cooldown";
  NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests.back());
  EXPECT_EQ(given, 3);
  EXPECT_LT(FreeReward::UpdateFilled("One"), 0.1f);
}

TEST_F(CoinsAndRewards, AVideoLetsAPlayerWhoLostContinue) {
  struct Ranks : SurvivalScore {
    std::optional<float> leaderboardPoints() override { return 12.5f; }
  };
  auto lost = std::make_shared<States::AdForRespawnStartParameter>();
  lost->onAccept = [&] { ++yes; };
  lost->onRefuse = [&] { ++no; };
  for (bool counted : {false, true}) {
    // Exists in the second round alone and is destroyed at its end. The popup must hide its
    // message when there are no points to show.
    std::optional<Ranks> ranks;
    if (counted) ranks.emplace();
    Screens().PushState<States::AdForRespawnState>(lost);
    Play::Pass(0.1);
    auto& message = View<States::GenericPopupStateConnector>().message->Owner();
    EXPECT_EQ(message.Active(), counted);
    EXPECT_EQ(message.Get<engine::Text>()->text.ends_with("12.5"), counted);
  }
  Press(*View<States::GenericPopupStateConnector>().rightButton);
  EXPECT_EQ(yes, 1);
  Platform platform;
  // Two presses, but the second comes while the first request is open and must not send another.
  for (int i = 0; i < 2; ++i) Press(*View<States::GenericPopupStateConnector>().rightButton);
  ASSERT_EQ(platform.requests.size(), 1);
  Press(*View<States::GenericPopupStateConnector>().leftButton);
  EXPECT_EQ(no, 1);
  // The popup is gone when the success arrives, so the accept action must not run: yes stays at 1
  // from the earlier press.
  Screens().PopState();
  Play::Pass(0.1);
  NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests[0]);
  EXPECT_EQ(yes, 1) << "the popup was closed before the answer";
}

TEST_F(CoinsAndRewards, AFailedRespawnVideoCanBeRequestedAgain) {
  auto lost = std::make_shared<States::AdForRespawnStartParameter>();
  lost->onAccept = [&] { ++yes; };
  lost->onRefuse = [&] { ++no; };
  Screens().PushState<States::AdForRespawnState>(lost);
  Play::Pass(0.1);
  auto& view = View<States::GenericPopupStateConnector>();
  Platform platform;
  // The request is recorded although it fails. That makes it number 0, and the two later attempts
  // are numbers 1 and 2.
  platform.reachable = false;
  Press(*view.rightButton);
  EXPECT_TRUE(view.message->Owner().Active());
  EXPECT_EQ(view.message->translationKey, "ad.connection.error.body");
  platform.reachable = true;
  Press(*view.rightButton);
  // A refused video isn't the player's own refusal: the popup stays usable and onRefuse doesn't
  // run.
  NativeMsgReceiver::OnRewardedVideoAdRefused(platform.requests.at(1));
  Press(*view.rightButton);
  NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.requests.at(2));
  EXPECT_EQ(no, 0);
  EXPECT_EQ(yes, 1);
}

TEST_F(CoinsAndRewards, TheCoinCounterInTheMenuOpensTheCoinShop) {
  Coins(321);
  States::OpenMenu();
  Play::Pass(0.5);
  EXPECT_EQ(engine::FindObject("tabs")->Find("purse/value")->Get<engine::Text>()->text, "321");
  Do("press tabs/purse");
  Play::Pass(0.5);
  ASSERT_TRUE(OnTop<CurrencyShopState>());
  const auto& shop = View<States::CurrencyShopConnector>();
  EXPECT_TRUE(shop.packageHolder->GetInChildren<States::CurrencyPackage>()->mainImage->sprite);
}

TEST_F(CoinsAndRewards, TicketsCostCoinsOrAVideoButNotBoth) {
  auto& tickets = Manager::Get<TicketsManager>();
  Platform platform;
  Coins(150);
  // The player has no tickets and needs 12. They come in lots of five for 50 coins, so three lots
  // cost all 150 coins, and 15 - 12 = 3 tickets are left.
  tickets.SpendOrOffer(12, [&] { ++yes; });
  Play::Pass(0.1);
  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  EXPECT_EQ(yes, 1);
  EXPECT_EQ(tickets.ownedTickets(), 3);
  EXPECT_EQ(Coins(), 0);
  EXPECT_TRUE(platform.requests.empty());

  // Takes the rest away, because the fee would otherwise be paid from the tickets that are left.
  tickets.AddTickets(-3);
  tickets.TakeEntranceFee([] {});  // the first tickets for a machine cost no coins
  Play::Pass(0.1);
  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  EXPECT_EQ(platform.requests.size(), 1);
}

TEST_F(CoinsAndRewards, PlayingAMinigameCostsATicket) {
  auto& tickets = Manager::Get<TicketsManager>();
  int runs = 0;
  auto use = [&] {
    TicketsManager::TakeEntranceFeeIfPossible([&] { ++runs; });
    Play::Pass(0.1);
  };
  auto& purse = SoftCurrency::get();
  // One coin less than the 50 that a lot of tickets costs. The first lot must be given without
  // touching these coins.
  purse.OnSoftCurrencyChange(49 - purse.GetSoftCurrency());
  use();
  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  EXPECT_EQ(tickets.ownedTickets(), 5) << "the first ones are a present";
  EXPECT_EQ(purse.GetSoftCurrency(), 49);
  // The left button declines the game, so the five tickets remain and have to be removed for the
  // next step.
  Press(*View<States::GenericPopupStateConnector>().leftButton);
  tickets.AddTickets(-5);
  use();
  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  EXPECT_EQ(tickets.ownedTickets(), 0);
  ASSERT_TRUE(Screens().IsCurrentStateA<States::CurrencyShopState>()) << "he has too few coins";
  // The package brings 49 + 100 = 149 coins, which is enough, so the shop closes and the ticket
  // offer below it is on top again.
  PressPackage();
  ASSERT_TRUE(OnTop<WatchXAdsPopUpState>()) << "back to the tickets";
  EXPECT_TRUE(View<States::WatchXAdsPopUpStateConnector>().purse->Active());
  // Sets exactly the price of one lot, so the purchase must leave 0 coins and 5 tickets.
  purse.OnSoftCurrencyChange(50 - purse.GetSoftCurrency());
  Press(*View<States::WatchXAdsPopUpStateConnector>().unlockButton);
  const int given = tickets.ownedTickets();
  EXPECT_EQ(given, 5);
  EXPECT_EQ(purse.GetSoftCurrency(), 0);
  EXPECT_EQ(runs, 0);
  // A ticket is only spent once the player confirms
  Press(*View<States::GenericPopupStateConnector>().leftButton);
  EXPECT_EQ(tickets.ownedTickets(), given);
  use();
  // The right button confirms: one ticket is spent, 5 - 1 = 4, and the game runs for the first
  // time in this test.
  Press(*View<States::GenericPopupStateConnector>().rightButton);
  EXPECT_EQ(tickets.ownedTickets(), given - 1);
  EXPECT_EQ(runs, 1);
  EXPECT_TRUE(States::IsPlaying());
}

}  // namespace
