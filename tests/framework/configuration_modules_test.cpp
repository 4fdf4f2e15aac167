// Tests of the configuration modules that do more than return a setting.
#include <algorithm>
#include <climits>

#include "cooking/cooking_module.h"
#include "economy/publisher/level_skipping_config_module.h"
#include "engine/store/store.h"
#include "framework/ads/ads_context.h"
#include "framework/ads/level_based_ad_requirements_module.h"
#include "framework/ads/simple_ad_requirements_module.h"
#include "framework/ads/time_based_ad_requirements_module.h"
#include "framework/config/modules/other_games_modules.h"
#include "framework/config/modules/policy_popup_module.h"
#include "framework/config/modules/time_based_did_you_know_module.h"
#include "gifts/daily_rewards_module.h"
#include "minigames/fishing/fishing_module.h"
#include "ports/kitchens.h"
#include "quests/adventure/adventure_quest_module.h"
#include "screens/title/title_state.h"
#include "tests/engine/fixture.h"

namespace {
using namespace Common::Managers;
namespace Store = engine::Store;

struct ConfigurationModules : EngineTest {
  /// Gives the module its default settings, and returns them so that a test can change them.
  Common::Model::Settings& SettingsOf(ModelModule& module) {
    // The module has to keep using this one object: the tests change it after AssignSettings and
    // expect the module to follow. A second call would overwrite the settings of the first module,
    // so a test prepares one module at a time.
    Common::Model::ModelDescription description("");
    module.FillModelDescription(description);
    settings = description.GetDefaultSettings();
    module.AssignSettings(settings);
    return settings;
  }
  Common::Model::Settings settings;
};

/// Calls `ask` for every second up to `until`, and returns the seconds for which it was true.
template <class Ask>
std::vector<int> SecondsOf(int until, Ask ask) {
  // Both 0 and `until` are asked, in rising order. The order matters because a module can remember
  // what it has shown.
  std::vector<int> seconds;
  for (int second = 0; second <= until; ++second)
    if (ask(second)) seconds.push_back(second);
  return seconds;
}

TEST_F(ConfigurationModules, HintsAndFishingRemindersRepeatAfterSomeTime) {
  TimeBasedDidYouKnowModule hints;
  SettingsOf(hints).SetBool("didyouknow.popup.enabled", true);
  auto hint = [&](int second) { return hints.HasToShowDidYouKnow(second); };
  Store::Set("playerSessionNo", 1);
  EXPECT_EQ(SecondsOf(3000, hint), std::vector<int>()) << "never in the first game";
  Store::Set("playerSessionNo", 2);
  // The first hint comes once 600 seconds have passed and the next ones 900 apart; the one at 3301
  // would lie beyond the end. The refused questions of the first game haven't moved this schedule.
  EXPECT_EQ(SecondsOf(3000, hint), (std::vector{601, 1501, 2401}));

  FishingModule fishing;
  auto reminder = [&](int second) { return fishing.HasToShowFishingReminder(second); };
  // The module runs without SettingsOf here. Reminders start once 180 seconds have passed and then
  // come 60 apart.
  EXPECT_EQ(SecondsOf(310, reminder), (std::vector{181, 241, 301}));
}

TEST_F(ConfigurationModules, TheTimeBetweenAdsGrowsWithEachAd) {
  TimeBasedAdRequirementsModule ads({"pause"});
  EXPECT_EQ(SecondsOf(3000, [&](int s) { return ads.HasToShowAdForContext("pause", s); }),
            std::vector<int>());
  auto& settings = SettingsOf(ads);
  settings.SetInt("ad.pause.firsttime", 60);
  settings.SetInt("ad.pause.nexttimedelayaddition", 30);
  EXPECT_FALSE(ads.HasToShowAdForContext("pause", 60));
  EXPECT_TRUE(ads.HasToShowAdForContext("pause", 61));
  // The wait grows by 30 with each ad, so they fall due at 60, 90, 150 and 240. At 61 the next is
  // 90 - 61 = 29 seconds away. At 200 those of 90 and 150 have passed, one ad is shown for both,
  // and 240 - 200 = 40 seconds remain.
  EXPECT_EQ(ads.TimeRemainingForContext("pause", 61), 29);
  EXPECT_TRUE(ads.HasToShowAdForContext("pause", 200)) << "two that were missed count as one";
  EXPECT_EQ(ads.TimeRemainingForContext("pause", 200), 40);
  EXPECT_FALSE(ads.HasToShowAdForContext("kitchen", 9999));

  // Added to the first time, this doesn't fit into an int. The result has to stay at INT_MAX,
  // because a wrapped, negative time would make an ad due at once.
  settings.SetInt("ad.pause.nexttimedelayaddition", INT_MAX);
  EXPECT_FALSE(ads.HasToShowAdForContext("pause", INT_MAX)) << "the next one is far away";
  EXPECT_EQ(ads.TimeRemainingForContext("pause", 200), INT_MAX);
}

TEST_F(ConfigurationModules, ALevelCanBeSkippedAfterEnoughFailures) {
  LevelSkippingConfigModule levels;
  SettingsOf(levels).SetInt("rewardedad.minfailures", 3);
  // Reaching the minimum is enough; it needn't be exceeded.
  EXPECT_FALSE(levels.IsLevelSkippable(2));
  EXPECT_TRUE(levels.IsLevelSkippable(3));
}

TEST_F(ConfigurationModules, LevelBasedAdsAppearEveryFewLevels) {
  Store::Set("playerSessionNo", 1);
  LevelBasedAdRequirementsModule ads({"title"});
  EXPECT_FALSE(ads.HasToShowAdForContext("title", 5, 3)) << "by default the chance is 0";
  auto& settings = SettingsOf(ads);
  // A chance of 1 takes the luck out of the test. The first number must then be at least 2 and the
  // second a multiple of 3, which 0 is and 4 isn't.
  settings.SetFloat("ad.title.probability", 1);
  settings.SetInt("ad.title.levelsdivider", 3);
  settings.SetInt("ad.title.minlevels", 2);
  EXPECT_TRUE(ads.HasToShowAdForContext("title", 2, 0));
  EXPECT_FALSE(ads.HasToShowAdForContext("title", 2, 4));
  EXPECT_FALSE(ads.HasToShowAdForContext("title", 1, 3));
  EXPECT_FALSE(ads.HasToShowAdForContext("pause", 2, 3));
}

TEST_F(ConfigurationModules, SimpleAdsAppearOnlyAfterTheMinimumOfSessions) {
  SimpleAdRequirementsModule ads({"shop"});
  auto& settings = SettingsOf(ads);
  settings.SetFloat("ad.shop.probability", 1);
  settings.SetInt("ad.shop.minsessions", 1);
  for (int session : {1, 2}) {
    Store::Set("playerSessionNo", session);
    // The session number has to exceed the minimum of 1, so the first session shows nothing and
    // the second does.
    EXPECT_EQ(ads.HasToShowAdForContext("shop"), session == 2);
  }
  EXPECT_FALSE(ads.HasToShowAdForContext("title"));
}

// A screen that does nothing. The policy settings don't name it, so just the entry with the star
// can match it.
class Screen : public States::State {
 public:
  DESCRIBE(Screen, States::State)
  void StartState(const States::StartParameterPtr&) override {}
  void UpdateState() override {}
  void FreezeState() override {}
  void UnfreezeState() override {}
  void FinishState() override {}
};
TEST_F(ConfigurationModules, APolicyPopupIsShownOnceOnTheFirstOfItsScreens) {
  auto& title = engine::CreateObject("title").Add<States::TitleState>();
  auto& other = engine::CreateObject("other").Add<Screen>();
  PolicyPopupModule policies;
  EXPECT_FALSE(policies.ShouldShowInState(title));
  auto& settings = SettingsOf(policies);
  // Names may be separated by a tab and surrounded by blanks. There is no policy 2, and this gap
  // must not hide policy 3, whose star stands for every screen.
  settings.SetString("policy.popup.states.1", " PauseState\tTitleState ");
  settings.SetString("policy.popup.url.1", "one\ntwo");
  settings.SetString("policy.popup.states.3", "*");

  auto data = policies.GetSettingsForState(title);
  EXPECT_TRUE(data.url == "one" || data.url == "two") << data.url;
  EXPECT_TRUE(policies.ShouldShowInState(other));
  EXPECT_EQ(policies.GetSettingsForState(other).url, "");
  // Asking for its settings has used up policy 1. Policy 3 would match the title too, but the
  // other screen has already taken it.
  EXPECT_FALSE(policies.ShouldShowInState(title) || policies.ShouldShowInState(other));

  using Gameplay::AdsContext;
  EXPECT_EQ(AdsContext::StateToStringId(title), "title");
  EXPECT_EQ(AdsContext::StateToStringId(other), "undefined");
}

TEST_F(ConfigurationModules, DailyRewardsAreParsedDespiteBlanksAndMalformedDays) {
  DailyRewardsModule rewards("1,3,4", WrappingMode::Clamped);
  EXPECT_EQ(rewards.Wrapping(), WrappingMode::Clamped);
  EXPECT_EQ(rewards.MaxDaysInRow(), 4);
  auto& settings = SettingsOf(rewards);
  // The text holds an id and a count, here 4 and 2, while the day is the number in the key.
  settings.SetString("daily.rewards.rewards.3", " 4 ; 2 ");
  settings.SetString("daily.rewards.days", "2,x,5");
  settings.SetString("daily.rewards.wraping", "nOnE");
  auto day = rewards.RewardConfigForDay(3);
  EXPECT_EQ(std::tuple(day.id, day.count, day.day), std::tuple(4, 2, 3));
  EXPECT_EQ(rewards.RewardConfigForDay(40).day, 0);
  EXPECT_EQ(rewards.RewardingDays(), (std::vector{2, 5}));
  // Splits count from 0, so the x is number 1. It is logged and left out, and the days 2 and 5
  // around it remain.
  EXPECT_NE(log.find("at split 1: given string is x"), std::string::npos);
  EXPECT_EQ(rewards.Wrapping(), WrappingMode::None);
  settings.SetString("daily.rewards.days", "");
  EXPECT_EQ(rewards.MaxDaysInRow(), 4) << "the default days apply";
}

TEST_F(ConfigurationModules, EveryNamedAdventureQuestIsFound) {
  AdventureQuestModule quests;
  auto& settings = SettingsOf(quests);
  settings.SetString("quest.adv.2.name", "eggs");
  settings.SetInt("quest.adv.2.requirementQty", 6);
  settings.SetString("quest.adv.20.name", "talk");
  auto all = quests.DownloadedQuests();
  // A name is enough for a quest to count: number 20 has no requirement. The unused numbers
  // between the two don't end the search.
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(std::tuple(all[0].questId, all[0].questName, all[0].requirement.requirementQty),
            std::tuple(2, "eggs", 6));
  EXPECT_EQ(all[1].questId, 20);
}

TEST_F(ConfigurationModules, KitchenUpgradesHaveTheConfiguredPrices) {
  // Provides the two devices priced below. It is declared before the module and so outlives it.
  struct : Kitchens {
    std::vector<std::string> GetAllDevicesKeys() override { return {"tomato", "grill"}; }
  } kitchens;
  CookingModule kitchen;
  auto& settings = SettingsOf(kitchen);
  EXPECT_EQ(kitchen.GetDeviceUnlockPrice("tomato"), 0);
  EXPECT_EQ(kitchen.GetDeviceUnlockPrice("grill"), 50);
  EXPECT_EQ(kitchen.GetDeviceMaxUpgradeLevel("grill"), 49);
  EXPECT_EQ(kitchen.GetUpgradePrice("grill", 1), 110);
  EXPECT_FLOAT_EQ(kitchen.GetUpgradeValue("grill", CookingModule::Effect::BURN_TIME, 49), 14.9f);
  settings.SetFloat("cooking.device.upgrade.price.increase.grill", 12.5f);
  // The exact price is 112.5; rounding halves up would give 113.
  EXPECT_EQ(kitchen.GetUpgradePrice("grill", 1), 112) << "halves go to the even number";
}

}  // namespace
