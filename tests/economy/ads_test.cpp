// Tests of the ads on a phone: the components that request them, the banner, a mediation library
// and an offer wall.
#include "economy/ad_unlock_handler.h"
#include "economy/publisher/mediation_ads_manager.h"
#include "economy/publisher/offer_wall_currency_manager.h"
#include "economy/publisher/platform.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/image.h"
#include "engine/canvas/toggle.h"
#include "engine/core/scene.h"
#include "framework/ads/move_if_banner_enabled.h"
#include "framework/managers/canvas_manager.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using Common::Managers::StatsManager;

// Stands in for the phone and notes each kind of ad that is requested. Each method adds its word
// and then returns true through the comma operator, so the game believes the ad was shown.
struct PhoneWithAds : Tolvane::IPlatform {
  std::string asked;
  bool banner = false;

  bool ShowsAds() override { return true; }
  bool ShowInterstitialAd() override { return asked += "page ", true; }
  bool ShowInterstitialAd2() override { return asked += "page2 ", true; }
  bool BaoXiang() override { return asked += "box ", true; }
  void SetBanner(bool shown) override { banner = shown; }
  // Zero while the banner is hidden, so the views have no room to make.
  float BannerHeight() override { return banner ? 90 : 0; }
};

struct AdsTest : StoreTest {
  AdsTest() { Start("../tests/economy/with-ads"); }
  /// Counts how often a quoted name occurs in the statistics' JSON text.
  static int Count(const std::string& records, const std::string& kind) {
    // The quotes are part of the search, so a name that merely contains the wanted one isn't
    // counted.
    int count = 0;
    for (auto at = records.find('"' + kind + '"'); at != records.npos;
         at = records.find('"' + kind + '"', at + 1))
      ++count;
    return count;
  }
  static engine::Object& Show(const std::string& view) {
    return *engine::Instantiate(view,
                                &Manager::Get<Common::Managers::CanvasManager>().canvas().Owner());
  }
  // As a member it is constructed before the constructor's body calls Start, so the game finds the
  // phone when it starts.
  PhoneWithAds phone;
};

TEST_F(AdsTest, EachAdComponentRequestsItsKindOfAd) {
  engine::Object& view = Show("ad-scripts");
  Pass(0.1);
  EXPECT_FALSE(view.Find("cover")->ActiveSelf());
  EXPECT_EQ(view.Find("coin")->Get<engine::Image>()->sprite,
            engine::Load<engine::Sprite>("widgets/icons/coin"));
  for (const auto& [script, asked] :
       std::initializer_list<std::pair<const char*, const char*>>{{"ShowAD", "page "},
                                                                  {"ShowBlackAd", "page2 "},
                                                                  {"ShowBox", "box "},
                                                                  {"BtnWhiteAD", "page "},
                                                                  {"BtnBlackAD", "page2 "},
                                                                  {"BtnBox", "box page2 "},
                                                                  {"ToggleBlackAD", "page2 "}}) {
    // Emptied for each script, so that the requests can be told apart.
    phone.asked.clear();
    engine::Object& object = *view.Find(script);
    object.SetActive(true);
    if (auto* button = object.Get<engine::Button>()) button->Click();
    // Switches on and then off again, yet "page2 " is expected once: one of the two changes
    // requests an ad.
    if (auto* toggle = object.Get<engine::Toggle>())
      for (bool on : {true, false}) toggle->Set(on);
    EXPECT_EQ(phone.asked, asked) << script;
  }
  States::OpenMenu();  // the open menu releases the mouse
  Pass(0.5);
  Show("ad-scripts");  // a second view, above the menu
  // Removes the first view, so that "loader" can only mean the button above the menu.
  engine::Destroy(&view);
  Pass(0.1);
  Do("press loader");
  Pass(0.1);
  EXPECT_TRUE(engine::Scenes::Find("PublisherPage"));
}

TEST_F(AdsTest, ViewsMakeRoomForTheBannerOnScreensThatShowIt) {
  engine::Object& giving = *Show("ad-scripts").Find("givesWay");
  auto& area = *giving.Get<engine::Area>();
  // The banner's height is in screen pixels and the view's position in canvas units. At a scale of
  // 2, the 90 pixels would be 45 units.
  const float height = 90 / giving.GetInParents<engine::Canvas>()->Scale();
  States::OpenMenu();
  Pass(0.1);
  EXPECT_TRUE(phone.banner);
  // At first the view moves down as a whole. After the change to FLATTEN it stays in place and
  // gives up the same height at its upper margin.
  EXPECT_FLOAT_EQ(area.position.y, -height);
  giving.Get<Gameplay::MoveIfBannerEnabled>()->ChangeMode(
      Gameplay::MoveIfBannerEnabled::Mode::FLATTEN);
  Pass(0.1);
  EXPECT_FLOAT_EQ(area.position.y, 0);
  EXPECT_FLOAT_EQ(area.margin.high.y, height);

  // Empties the statistics, so that the counts below cover just the unlocking.
  Manager::Get<StatsManager>().DequeueToJSON();
  Manager::Get<AdUnlockHandler>().TryToUnlockAds();
  Pass(0.1);
  EXPECT_FALSE(phone.banner) << "the screen that removes ads shows no banner";
  EXPECT_FLOAT_EQ(area.margin.high.y, 0);
  Do("press unlockButton");
  Pass(0.2);
  EXPECT_FALSE(phone.banner) << "the ads stay removed afterwards";
  const std::string records = Manager::Get<StatsManager>().DequeueToJSON();
  EXPECT_EQ(Count(records, "rewardedAdShown"), 1);
  EXPECT_EQ(Count(records, "pellmor_removeads"), 1);
}

TEST_F(AdsTest, ThePaymentMethodDecidesWhatMakesTheGameAdsFree) {
  auto& handler = Manager::Get<AdUnlockHandler>();
  handler.paymentMethod = AdUnlockHandler::EPaymentsMethod::simpleIaps;
  // Under simpleIaps this stored mark must not make the game free of ads, and TryToUnlockAds must
  // leave the player in the game.
  engine::Store::Set("ads.removed", 1);
  EXPECT_FALSE(handler.UpdateAdsUnlock());
  handler.TryToUnlockAds();
  Pass(0.1);
  EXPECT_TRUE(States::IsPlaying());
  Show("ad-scripts").Find("adsFree")->Get<Manager>()->Init();
  handler.paymentMethod = AdUnlockHandler::EPaymentsMethod::advancedIaps;
  EXPECT_TRUE(handler.UpdateAdsUnlock());
}

TEST_F(AdsTest, AdsOfAMediationLibraryAreShownAndCounted) {
  using enum MediationSdk::Format;
  // Plays the library's part: it logs what it is asked to do and keeps the listener, through which
  // the test reports what happened to an ad.
  struct : MediationSdk {
    std::string calls;
    Listener tell;
    bool downloaded = false;
    void Start(const std::string& id, Listener listener) override {
      calls += id + " ", tell = listener;
    }
    bool IsAvailable(Format) override { return downloaded; }
    void Show(Format, const std::string& tag) override {
      // Keeps the part of the tag from its last dot on, such as ".Pause".
      calls += tag.substr(tag.rfind('.')) + " ";
    }
    void ShowBanner(const std::string& position) override { calls += position + " "; }
  } library;
  auto& ads = engine::CreateObject("ads").Add<MediationAdsManager>();
  // Without a publisher id the manager refuses to start.
  EXPECT_THROW(ads.Init(), std::runtime_error);
  ads.publisherId = "us";
  ads.Init();
  EXPECT_FALSE(Advertising::get().ShowDue());
  library.downloaded = true;
  std::string heard;
  ads.TryToShowAdWithTag("Pause", [&] { heard += "shown "; });
  library.tell(Interstitial, "show");
  library.tell(Interstitial, "click");
  for (const char* result : {"incentivized_result_incomplete", "incentivized_result_complete"}) {
    ads.TryToShowRewardedAdWithTag("Coins",
                                   [&](bool complete) { heard += complete ? "yes " : "no "; });
    // Reports each result twice. The callback must hear it once, so `heard` has one "no" and one
    // "yes".
    for (int i = 0; i < 2; ++i) library.tell(Incentivized, result);
  }
  for (bool shown : {true, false}) {
    Advertising::get().SetBanner(shown);
    // An error while the banner is wanted leads to a second request, hence "top top". After the
    // banner is switched off, an error must not bring it back.
    library.tell(Banner, "error");
  }
  EXPECT_EQ(library.calls, "us .Pause .Coins .Coins top top ");
  EXPECT_EQ(heard, "shown no yes ");
  const std::string records = Manager::Get<StatsManager>().DequeueToJSON();
  // One ad for Pause and two for Coins; the banner isn't among them.
  EXPECT_EQ(Count(records, "shownAd"), 3);
  EXPECT_EQ(Count(records, "clickedAd"), 1);
}

TEST_F(AdsTest, PointsFromAnOfferWallCountAsWatchedVideos) {
  auto& wall = engine::CreateObject("wall").Add<OfferWallCurrencyManager>();
  std::string videos;
  // What counts is the rise since the last balance. 27 gives 3 videos, the same 27 adds none, the
  // drop to 9 takes none away, and the rise from 9 to 18 adds one more, which makes 4.
  for (int balance : {27, 27, 9, 18}) {  // a video unlocks 9 blocks
    wall.CurrencyBalanceResponse("stars", balance);
    videos += std::to_string(engine::Store::GetInt("numberOfWatchedRewardedAds"));
  }
  EXPECT_EQ(videos, "3334");
}

}  // namespace
