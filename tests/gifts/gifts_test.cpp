/*
 * Tests the gifts a player can get: the daily reward, the free chest and the packs on offer. Time
 * is moved by setting the engine's clock, and a gift is recognised by comparing the player's
 * wealth before and after. The first fixture claims gifts directly from their managers; those
 * derived from it follow the packs on offer day by day, or enter worlds and press buttons to see
 * which screens open. A recurring rule is that changing the clock may neither repeat a gift nor
 * lock the player out for long.
 */
#include "economy/local_notifications_manager.h"
#include "economy/publisher/platform.h"
#include "engine/canvas/button.h"
#include "framework/game_setup.h"
#include "framework/managers/total_playtime_manager.h"
#include "gifts/daily_chest_manager.h"
#include "gifts/daily_gifts.h"
#include "gifts/daily_rewards_state.h"
#include "gifts/packs/offer_pack_manager.h"
#include "gifts/packs/pack_items.h"
#include "gifts/whats_new_pop_up_state.h"
#include "mobs/pets/pets_list.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_manager.h"
#include "ports/crafting.h"
#include "ports/soft_currency.h"
#include "screens/loading/loading_state.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/popups/toast_manager.h"
#include "tests/full_disk.h"
#include "tests/worlds/play.h"
#include "worlds/daily_event_manager.h"

namespace {
using namespace Play;
using Common::Managers::TotalPlaytimeManager;
namespace Store = engine::Store;

constexpr int Day = 86400;

// Moves add up, as each starts from the current time. A negative number sets the clock back.
void MoveClock(std::int64_t seconds) {
  engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + seconds);
}

TEST(PaidTimes, ChangingTheClockNeitherRepeatsARewardNorBlocksItForLong) {
  PaidTimes times("test.times", 10);
  // UpdateNext() returns the given time itself if a reward is due, or else the later time at which
  // it will be. Here nothing has been paid yet.
  EXPECT_EQ(times.UpdateNext(1000), 1000);
  times.Add(1000);
  // The last payment was at 1000 and the wait is 10, so the next is due at 1010.
  EXPECT_EQ(times.UpdateNext(1004), 1010);
  EXPECT_EQ(times.UpdateNext(1010), 1010);
  times.Add(1030);  // the clock was set forward
  EXPECT_EQ(times.UpdateNext(1004), 1014) << "the clock was set back, so the wait begins again";
  // The wait until 1014 is over, but 1021 is less than 10 away from the payment at 1030, so the
  // answer is 1030 + 10.
  EXPECT_EQ(times.UpdateNext(1021), 1040) << "times that were paid already aren't paid again";
  // This payment lies far ahead of the times asked for below. It costs one new wait of 10, from
  // 1050 to 1060, and no more.
  times.Add(9'000'000);
  EXPECT_EQ(times.UpdateNext(1050), 1060)
      << "a clock that was a year ahead doesn't lock the player out";
  EXPECT_EQ(times.UpdateNext(1060), 1060);
}

TEST(WhatsNewModule, TheTextOfTheTenthNewFeatureIsReadFromTheSettings) {
  WhatsNewModule news;
  Common::Model::ModelDescription description("");
  news.FillModelDescription(description);
  auto settings = description.GetDefaultSettings();
  // Only this text differs from the defaults. The key contains the version and a number of two
  // digits.
  settings.SetString("whatsnew.features." + engine::Device::ApplicationVersion() + ".text.10",
                     "New boats");
  news.AssignSettings(settings);
  EXPECT_EQ(news.GetNewFeatureText(10), "New boats");
}

struct Version {  // sets the game's version, which is part of some settings' keys
  Version() { engine::Device::SetApplication("", GameSetup("").version); }
};
// Version comes first among the bases, so the version is set before GameTest's constructor runs.
struct GiftsTest : Version, GameTest {
  GiftsTest() {
    Store::Set("playerSessionNo", 2);
    // An hour of play is well past the first ten minutes, in which no pack is offered.
    Played(3600);
  }
  static void Played(int seconds) {
    Store::Set(TotalPlaytimeManager::TOTAL_PLAYTIME_PREF_KEY, seconds);
    // OnStart() is called again so that the manager takes over the number just stored.
    Manager::Get<TotalPlaytimeManager>().OnStart();
  }
  static DailyRewardsManager& Days() { return Manager::Get<DailyRewardsManager>(); }
  static DailyChestManager& Chest() { return Manager::Get<DailyChestManager>(); }
  static OfferPackManager& Packs() { return Manager::Get<OfferPackManager>(); }
  static std::optional<OfferPackManager::Offer> Pack() {
    // A starter pack goes before any other offer.
    const auto starter = Packs().GetStarterPack();
    return starter ? starter : Packs().GetCurrentOffer();
  }
  static std::string Screen() { return Do("screen"); }

  /// Returns the player's coins, resources, crafted things and unlocked pets, all added up.
  static int Wealth() {
    // The sum mixes different units, so it mostly serves to tell whether something was gained. A
    // pet counts as 1, like a single resource.
    const PlayerItems& items = PlayerData::get().playerItems;
    int sum = SoftCurrency::get().GetSoftCurrency();
    for (const auto& resource : items.GetResourcesList()) sum += resource.count;
    for (int id = 0; id < 1000; ++id) sum += items.GetCraftableCount(id);
    sum += int(std::ranges::count(PetsList::All(), PetsList::Pets::Status::UNLOCKED,
                                  &PetsList::Pets::status));
    return sum;
  }
  /// Claims the daily reward, the free chest and the pack on offer. Returns how many of the three
  /// were available.
  static int TakeAll() {
    int gifts = 0, before = Wealth();
    for (const auto& take : std::initializer_list<std::function<bool()>>{
             [] { return !Days().Claim().empty(); }, [] { return Chest().TryOpenChest(); },
             [] {
               const auto offer = Pack();
               return offer && !Packs().GrantPack(*offer).empty();
             }}) {
      const bool given = take();
      // The wealth must grow exactly when the call reports a gift, and the second try right after
      // it must change nothing.
      EXPECT_EQ(Wealth() > before, given);
      before = Wealth();
      EXPECT_FALSE(take()) << "each gift is given only once";
      EXPECT_EQ(Wealth(), before);
      gifts += given;
    }
    return gifts;
  }
};

TEST_F(GiftsTest, EachDaysRewardIsGivenOnceInAStreakOfEightDays) {
  std::string week;
  for (int day = 1; day <= 8; ++day, MoveClock(Day)) {
    EXPECT_EQ(Days().daysInRow(), day);
    // The streak goes on counting to 8, while the rewards begin again with that of day 1 after
    // seven days.
    EXPECT_EQ(Days().todayRewardConfig().day, day == 8 ? 1 : day);
    week += std::to_string(TakeAll());
  }
  // Each day brings 2 gifts, and the 1st, 3rd and 5th day a pack as well, which makes 3.
  EXPECT_EQ(week, "32323222") << "a box and a chest each day, and three packs";
  EXPECT_EQ(Chest().GetOpenedChestCount(), 8);
}

TEST_F(GiftsTest, ChangingTheClockGivesNoGiftTwice) {
  EXPECT_EQ(TakeAll(), 3);
  MoveClock(Day);
  EXPECT_EQ(TakeAll(), 2);
  // Counted from the first day as 0, the clock visits the days 0, 1, -1, 1 and 0. Even day -1, on
  // which nothing was taken, gives nothing.
  for (int change : {-Day, Day, -2 * Day, 2 * Day, -Day}) {
    MoveClock(change);
    EXPECT_EQ(TakeAll(), 0) << change;
  }
  MoveClock(3 * Day);
  EXPECT_GE(TakeAll(), 2);
  // Gifts taken 3000 days ahead block the day to which the clock returns, but no longer than until
  // the next one.
  MoveClock(3000 * Day);
  TakeAll();
  MoveClock(-3000 * Day);
  EXPECT_EQ(TakeAll(), 0);
  MoveClock(Day);
  EXPECT_GE(TakeAll(), 2) << "the player isn't locked out";
}

TEST_F(GiftsTest, ClaimedGiftsAreStoredAtOnce) {
  MoveClock(Day);
  TakeAll();
  const int wealth = Wealth();
  Store::Close();
  ASSERT_TRUE(Store::Open());
  // The gifts and the note that they were taken must both survive. One without the other would
  // lose a gift or give it again.
  EXPECT_EQ(Wealth(), wealth);
  EXPECT_EQ(TakeAll(), 0);
}

TEST_F(GiftsTest, AFullDiskShowsAWarningWhenAGiftIsClaimed) {
  // Sets the process's limit for the size of files to 0 and ignores the signal this raises, so
  // writing fails instead of ending the test. It has to live through both rounds.
  const FullDisk full;
  auto& toast = *Manager::Get<ToastManager>().toasterInstance();
  for (int gift = 0; gift < 2; ++gift, MoveClock(Day)) {  // the second gift warns again
    Pass(10);
    // Removes any toast still on the screen, so that showing() can only be about a new one.
    Manager::Get<ToastManager>().HideNotificationImmediately();
    ASSERT_TRUE(Chest().TryOpenChest());
    ShowGifts({}, *engine::FindFirst<engine::Area>());
    // Waits for up to 20 * 0.05 = 1 second, as the warning needn't appear at once.
    for (int i = 0; i < 20 && !toast.showing(); ++i) Pass(0.05);
    EXPECT_TRUE(toast.showing());
  }
}

TEST_F(GiftsTest, EveryKindOfDailyRewardGivesSomething) {
  // Goes through the values of the enum itself, so a new kind of reward is tested without a change
  // here.
  for (const auto& kind : NamedValues(DailyRewards())) {
    const int before = Wealth();
    EXPECT_FALSE(GiveDailyReward(kind.value, 1).empty()) << kind.name;
    // NoAds adds nothing that Wealth() counts, so only its list of gifts is checked.
    EXPECT_TRUE(Wealth() > before || kind.value == DailyRewards::NoAds) << kind.name;
  }
}

TEST_F(GiftsTest, ResourceRewardsContainNoTicketsOrQuestItems) {
  GiveDailyReward(DailyRewards::Resources, 3);
  // The misspelt name is the one used in the data, so it must stay as it is.
  PackFactory::ParseData("AditionalBlocks:5")->GrantItem();
  const PlayerItems& items = PlayerData::get().playerItems;
  constexpr int Clay = 7, Ticket = 20, SunPebble = 60, MoonPebble = 63, Kitten = 64;
  // Both gifts contain clay, 3 from the daily reward and 5 from the pack. The resources below must
  // be in neither.
  EXPECT_EQ(items.GetResourcesCount(Clay), 3 + 5);
  for (int earned : {Ticket, SunPebble, MoonPebble, Kitten})
    EXPECT_EQ(items.GetResourcesCount(earned), 0) << earned;
}

TEST_F(GiftsTest, AMissedDayResetsTheStreakOfDailyRewards) {
  Days().Claim();
  MoveClock(Day);
  Days().Claim();
  const auto boxes = Days().FiltredRewardConfigs();
  EXPECT_TRUE(Days().WasClaimed(boxes[0]) && Days().WasClaimed(boxes[1]));
  EXPECT_FALSE(Days().WasClaimed(boxes[2]));
  // Two days ahead leaves one day without a claim, so the streak starts at 1 and the boxes claimed
  // before are open again.
  MoveClock(2 * Day);
  EXPECT_EQ(Days().daysInRow(), 1);
  EXPECT_FALSE(Days().WasClaimed(boxes[0]));
  EXPECT_TRUE(Days().hasRewardToday());
}

TEST_F(GiftsTest, TheStreakOfDailyRewardsContinuesFromTheStoredDate) {
  engine::Clock::UseSteppedTime(1709812800);  // noon of the 7th of March 2024
  // From a stored streak of 4, yesterday's date gives 4 + 1 = 5 and today's leaves 4. An older or
  // a future date starts again at 1. The incomplete "6-x" gives 5, like yesterday's.
  for (const auto& [last, row] : std::initializer_list<std::pair<const char*, int>>{
           {"6-3-2024", 5}, {"7-3-2024", 4}, {"29-2-2024", 1}, {"8-3-2024", 1}, {"6-x", 5}}) {
    Store::Set("DRLastLog", std::string(last));
    Store::Set("DRLogSpan", 4);
    // Asking for the streak also stores today's date, so both values have to be set again in each
    // round.
    EXPECT_EQ(Days().daysInRow(), row) << last;
    EXPECT_EQ(Store::GetText("DRLastLog"), "7-3-2024");
  }
}

TEST_F(GiftsTest, ACustomRewardReplacesTheDailyReward) {
  // The kind of reward and its amount are separated by a semicolon: this gives 17 tickets.
  Days().customReward = "6;17";
  Days().useCustomRewards = true;
  Days().Claim();
  EXPECT_EQ(Manager::Get<TicketsManager>().ownedTickets(), 17);
  // Without an amount the text yields no reward at all.
  Days().customReward = "6";
  EXPECT_TRUE(Days().FiltredRewardConfigs().empty());
}

TEST_F(GiftsTest, TheFreeChestGivesMoreEachTimeAndSchedulesReminders) {
  std::string coins;
  for (int i = 0; i < 9; ++i, MoveClock(Day)) {
    const int before = SoftCurrency::get().GetSoftCurrency();
    // The ninth chest would give 250 coins, the most that is reached, and gives 500 with this
    // factor.
    if (i == 8) Chest().SetDailyChestMultiplier(2);
    Chest().TryOpenChest();
    coins += std::to_string(SoftCurrency::get().GetSoftCurrency() - before) + " ";
  }
  EXPECT_EQ(coins, "50 75 100 125 150 200 250 250 500 ");
  // Nine chests were opened by now, yet the reminders number 32 in all: each chest replaces the
  // earlier ones.
  auto reminders = Manager::Get<Common::Managers::LocalNotificationsManager>().scheduledActions();
  std::erase_if(reminders, [](const auto& reminder) {
    return !reminder.callbackData.starts_with("daily.chest.");
  });
  ASSERT_EQ(reminders.size(), 32u) << "and not more after each chest";
  // The rest after dividing by a day is the time of day: 18 o'clock, and on the following day
  // again.
  EXPECT_EQ(std::fmod(reminders[2].time, Day), 18 * 3600);
  EXPECT_EQ(reminders[3].time - reminders[2].time, Day);
}

struct PackOffersTest : GiftsTest {
  /// Returns the number of the pack on offer, or 9 if there is none.
  static int Number() {
    const auto offer = Pack();
    return offer ? offer->number : 9;
  }
  /// Lets days pass on which the player looks at each pack and declines it. Returns a character for
  /// each day: the pack's number, 'S' for a surprise, or '.' for none.
  static std::string Decline(int days) {
    std::string packs;
    for (int day = 0; day < days; ++day, MoveClock(Day)) {
      // The number is read before the pack is marked as shown, so the character tells what was on
      // offer when the day began.
      const int number = Number();
      packs += number == 9 ? '.' : number == OfferPackManager::Surprise ? 'S' : char('0' + number);
      if (Packs().ShouldShowStarterPack()) Packs().OnStarterShow();
      if (Packs().ShouldShowOfferPack()) Packs().OnOfferPackShown();
    }
    return packs;
  }
};

TEST_F(PackOffersTest, DeclinedPacksAreOfferedAgainAndTakenOnesAreNot) {
  // Packs come two days apart, on the days 0, 2 and 4. The surprise follows seven days after the
  // last, on day 11, and a new round begins on day 18.
  EXPECT_EQ(Decline(18), "0.1.2......S......");
  // This is day 18, on which pack 0 is offered again. It is taken now, so the next rounds start
  // with pack 1.
  Packs().GrantPack(*Pack());
  EXPECT_EQ(Decline(20), "..1.2......S......1.") << "a pack that was taken doesn't come again";
}

TEST_F(PackOffersTest, ASurprisePackFollowsADeclinedPack) {
  for (int pack = 0; pack < 2; ++pack, MoveClock(2 * Day)) Packs().GrantPack(*Pack());
  // With packs 0 and 1 taken, only pack 2 is left. It takes turns with the surprise every seven
  // days: on the days 0, 7, 14 and 21.
  EXPECT_EQ(Decline(22), "2......S......2......S");
}

TEST_F(PackOffersTest, SettingTheClockBackDoesntExtendAnOffer) {
  EXPECT_EQ(Number(), 0);
  MoveClock(Day - 60);
  EXPECT_EQ(Number(), 0);
  // An offer lasts a day, and all but 60 seconds of it have passed.
  EXPECT_EQ(Packs().GetSecondsToEnd(), 60);
  MoveClock(-30 * Day);
  EXPECT_EQ(Number(), 0);
  // Measured to the old end, 30 days and 60 seconds would be left. The time is cut to one day
  // instead.
  EXPECT_EQ(Packs().GetSecondsToEnd(), Day) << "never longer than that";
  Packs().OnStarterShow();
  MoveClock(30 * Day);
  EXPECT_EQ(Number(), 1) << "after a long absence the next pack is offered for its full time";
  EXPECT_EQ(Packs().GetSecondsToEnd(), Day);
}

TEST_F(PackOffersTest, NoPackIsOfferedInTheFirstTenMinutesOfPlay) {
  Played(60);
  EXPECT_EQ(Number(), 9);
  // One second more than ten minutes.
  Played(601);
  EXPECT_EQ(Number(), 0);
}

TEST_F(PackOffersTest, APackThatExpiresOnTheScreenCanStillBeTaken) {
  Do("open States.StarterPackState");
  Pass(0.5);
  // The offer ends after a day, so it has run out while its screen is still open.
  MoveClock(2 * Day);
  Pass(0.5);
  const int before = Wealth();
  Do("press buyPackButton");
  Pass(0.5);
  // The pack raises the wealth by 300 plus its materials, whose number must be a multiple of 5.
  const int materials = Wealth() - before - 300;
  EXPECT_GT(materials, 0);
  EXPECT_EQ(materials % 5, 0);
  EXPECT_EQ(Screen(), "States.GameplayState");
  EXPECT_EQ(Number(), 9);
}

TEST_F(PackOffersTest, APackCostsItsPriceAndOpensTheCoinShopIfThePlayerCantPay) {
  // Four days pass with the packs 0 and 1, so that pack 2, which costs coins, is on offer.
  Decline(4);
  ASSERT_EQ(Number(), 2);
  Do("open States.StarterPackState");
  Pass(0.5);
  // Leaves the player with exactly 299 coins, one less than the price.
  SoftCurrency::get().OnSoftCurrencyChange(-SoftCurrency::get().GetSoftCurrency() + 299);
  const int before = Wealth();
  Do("press buyPackButton");
  Pass(0.5);
  EXPECT_EQ(Screen(), "States.CurrencyShopState") << "the coin shop opens";
  EXPECT_EQ(Wealth(), before);
  Do("press returnButton");
  Pass(0.5);
  ASSERT_EQ(Screen(), "States.DynamicStarterPackState");
  SoftCurrency::get().OnSoftCurrencyChange(2);
  Do("press buyPackButton");
  Pass(0.5);
  // 299 + 2 - 300 = 1: the price is taken once, and nothing was taken at the first try.
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), 1);
  EXPECT_GT(Wealth(), before);
  EXPECT_EQ(Screen(), "States.GameplayState");
}

TEST_F(PackOffersTest, APackThatCostsAVideoIsGivenOnlyAfterTheVideo) {
  struct : Tolvane::IPlatform {
    std::string asked;
    // Remembers the request, as the answer must name it, and returns true without showing a video.
    // The test itself decides how the video ends.
    bool ShowRewardedVideoAd(const std::string& request) override { return asked = request, true; }
  } phone;
  Decline(2);
  ASSERT_EQ(Number(), 1);
  Do("open States.StarterPackState");
  Pass(0.5);
  const int before = Wealth();
  using Answers = Tolvane::NativeMsgReceiver;
  // The first round refuses the video: nothing is given and the offer stays on the screen for
  // another try. The second one sees it through.
  for (bool seen : {false, true}) {
    Do("press buyPackButton");
    Pass(0.5);
    EXPECT_EQ(Wealth(), before);
    EXPECT_TRUE(seen ? Answers::OnRewardedVideoAdSuccess(phone.asked)
                     : Answers::OnRewardedVideoAdRefused(phone.asked));
    Pass(0.5);
    EXPECT_EQ(Wealth() > before, seen);
    EXPECT_EQ(Screen(), seen ? "States.GameplayState" : "States.DynamicStarterPackState");
  }
}

// Gift screens that open by themselves

struct GiftScreensTest : GiftsTest {
  GiftScreensTest() {
    MoveClock(Day);
    // Marks the news of this version as seen. Otherwise their screen would open first and delay
    // the daily reward.
    Store::Set(news, 1);
  }
  // Initialized after the base classes, which set the version, and before the constructor's body,
  // which uses the key.
  const std::string news = "whatsnew.popup.showed." + engine::Device::ApplicationVersion();
  void Reenter() {
    Worlds().OnReturnToTitleScreen();
    Pass(3);
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    WaitForWorld();
  }
};

/// Each day the player opens the chest on the title screen, claims the daily reward that opens when
/// he enters the world, and buys the pack that opens when he stands still.
TEST_F(GiftScreensTest, TheChestTheDailyRewardAndThePacksAreGivenOnceADay) {
  std::string week;
  for (int day = 0; day < 7; ++day, MoveClock(Day)) {
    Worlds().OnReturnToTitleScreen();
    Pass(3);
    int before = Wealth(), gifts = 0;
    auto press = [&](const std::string& button) {
      Do("press " + button);
      Pass(0.1);
      // Counts a press that made the player richer, and keeps the new wealth for the next
      // comparison.
      gifts += Wealth() > std::exchange(before, Wealth());
    };
    press("dailyChest");
    // The second press finds the chest empty and must not count.
    press("dailyChest");
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    Pass(8);
    ASSERT_EQ(Screen(), "States.DailyRewardsState") << day;
    press("claimButton");
    Pass(3);
    ASSERT_EQ(Screen(), "States.GameplayState");
    // The player does nothing for a while, which lets a pack open if one is due on this day.
    engine::Loop::Run(250, 0.25);
    if (Screen() == "States.DynamicStarterPackState") press("buyPackButton");
    week += std::to_string(gifts);
  }
  // The same numbers as from claiming directly, for the first seven days: the screens give neither
  // more nor less.
  EXPECT_EQ(week, "3232322");
}

TEST_F(GiftScreensTest, TheDailyRewardOpensOnEnteringTheWorldAndIsGivenOnce) {
  Reenter();
  Pass(5);
  ASSERT_EQ(Screen(), "States.DailyRewardsState");
  const int before = Wealth();
  Do("press claimButton");
  Pass(0.1);
  const int after = Wealth();
  EXPECT_GT(after, before);
  // Today's reward is claimed, so a press on the next day's box must give nothing.
  Do("press day2");
  Pass(3);
  EXPECT_EQ(Wealth(), after);
  EXPECT_EQ(Screen(), "States.GameplayState") << "it closes by itself";
}

TEST_F(GiftScreensTest, TheDailyRewardsScreenShowsTheNewDayAfterMidnight) {
  Do("open States.DailyRewardsState");
  Pass(0.5);
  const auto before = Days().todayRewardConfig().day;
  MoveClock(Day);
  Pass(0.2);
  const int wealth = Wealth();
  // The screen stayed open when the day changed, so it must accept the following day's box without
  // being opened again.
  Do(engine::Join("press day", before + 1));
  Pass(0.2);
  EXPECT_GT(Wealth(), wealth);
  Pass(3);
  EXPECT_EQ(Screen(), "States.GameplayState");
}

TEST_F(GiftScreensTest, PackOffersOpenOnlyWhileThePlayerIsIdle) {
  // With the daily reward claimed, its screen can't open in place of the pack.
  Days().Claim();
  Reenter();
  for (int i = 0; i < 20; ++i) {
    // A turn each second counts as activity and keeps the offer away for all of the 20 seconds.
    Do("turn 5 0");
    Pass(1);
  }
  EXPECT_EQ(Screen(), "States.GameplayState") << "a pack would be there, but the player is busy";
  Pass(9);
  EXPECT_EQ(Screen(), "States.DynamicStarterPackState");
  Manager::Get<StateMachineManager>().PopState();
  Pass(20);
  EXPECT_EQ(Screen(), "States.GameplayState") << "it comes once";
  for (const char* screen : {"States.DynamicStarterPackState", "States.DynamicStarterPackState",
                             "States.OfferPackState"}) {
    MoveClock(7 * Day);
    Days().Claim();
    engine::Loop::Run(250, 0.25);
    EXPECT_EQ(Screen(), screen) << "two more packs, and a surprise";
    States::ReturnToPlay();
  }
  // The three packs and the surprise have each been shown once by now.
  MoveClock(7 * Day);
  EXPECT_FALSE(Packs().ShouldShowStarterPack())
      << "a pack that is offered again doesn't open by itself";
  EXPECT_TRUE(Packs().GetStarterPack()) << "but it can still be taken";
}

TEST_F(GiftScreensTest, NoPackOfferOpensWhileThePlayerBuildsOrCanCureAPatient) {
  Days().Claim();
  Reenter();
  Do("hold B 0.1");  // opens the choice of blocks
  Pass(0.5);
  ASSERT_EQ(Screen(), "States.PauseState");
  States::ReturnToPlay();
  Pass(40);
  EXPECT_EQ(Screen(), "States.GameplayState") << "the player is still building";
  {
    // Lasts until the end of this block and makes the button count as offered, so the idle player
    // gets no pack.
    Common::Claim patient(
        States::GameplayStateConnector::Current()->Get(GameplayActionButton::CURE_BUTTON).offered);
    Pass(60);
    EXPECT_EQ(Screen(), "States.GameplayState") << "a patient waits for the player's help";
  }
  // Two seconds are enough, since the player has been idle for long and only the patient held the
  // offer back.
  Pass(2);
  EXPECT_EQ(Screen(), "States.DynamicStarterPackState");
}

TEST_F(GiftScreensTest, TheFreeChestShowsTheTimeUntilItOpens) {
  Worlds().OnReturnToTitleScreen();
  Pass(3);
  Chest().TryOpenChest();
  // Moves the clock to 3 hours, 5 minutes and 1 second before the chest opens. The check leaves
  // out the last digit, as time goes on while the frame passes.
  MoveClock(Chest().UpdateSecondsToWait() - (3 * 3600 + 5 * 60 + 1));
  Pass(0.1);
  const auto& text = engine::FindObject("dailyChest")->Find("time")->Get<engine::Text>()->text;
  EXPECT_NE(text.find(": 03:05:0"), text.npos) << text;
}

TEST_F(GiftScreensTest, NoGiftScreenOpensInTheFirstMinutesOfPlay) {
  Played(0);  // no play time yet, only the title screen
  Reenter();
  Pass(20);
  EXPECT_EQ(Screen(), "States.GameplayState");
  engine::Loop::Run(700, 0.25);
  EXPECT_EQ(Screen(), "States.DailyRewardsState") << "the first day has its box, too";
}

TEST_F(GiftScreensTest, TheGiftKeyReopensAClosedGiftScreen) {
  Reenter();
  Pass(5);
  ASSERT_EQ(Screen(), "States.DailyRewardsState");
  // The daily reward is closed without being claimed while a pack is on offer as well, so the key
  // has two screens to choose from.
  Manager::Get<StateMachineManager>().PopState();
  ASSERT_TRUE(Packs().GetStarterPack());
  auto askForIt = [this] {
    Pass(2);
    Do("hold P 0.1");
    Pass(0.5);
    return Screen();
  };
  // The unclaimed daily reward goes first. The pack's turn comes once it is claimed.
  EXPECT_EQ(askForIt(), "States.DailyRewardsState");
  Do("press claimButton");
  Pass(3);
  EXPECT_EQ(askForIt(), "States.DynamicStarterPackState");
}

TEST_F(GiftScreensTest, WhatsNewOpensOnceAndDelaysTheDailyReward) {
  // Takes back the mark that the fixture's constructor has set.
  Store::Delete(news);
  Worlds().OnReturnToTitleScreen();
  Pass(3);
  ASSERT_EQ(Screen(), "States.WhatsNewPopUpState");
  Do("press returnButton");
  Pass(1);
  EXPECT_EQ(Screen(), "States.TitleState");
  Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
  WaitForWorld();
  Pass(4);
  EXPECT_EQ(Screen(), "States.GameplayState") << "two screens in a row are enough";
  Pass(9);
  EXPECT_EQ(Screen(), "States.DailyRewardsState") << "the box waited for a moment of rest";
}

TEST_F(GiftsTest, TheDailyEventNeverSelectsAMissingWorld) {
  const int chosen = Worlds().currentWorldDataIndex();
  engine::CreateObject("events").Add<DailyEventManager>().Init();
  // With the world count left as it is, the chosen world stays.
  EXPECT_EQ(Worlds().currentWorldDataIndex(), chosen);
  // Claims a count of worlds that needn't match the list. Seven days in a row are tried, and the
  // index must stay inside the list on each of them.
  Worlds().worldCount = 7;
  for (int i = 0; i < 7; ++i, MoveClock(Day)) {
    engine::CreateObject("events").Add<DailyEventManager>().Init();
    EXPECT_LT(Worlds().currentWorldDataIndex(), std::ssize(Worlds().worlds()));
  }
}
}  // namespace
