/*
 * Exercises offer packs from their text form to the moment the player receives them: parsing,
 * paying, granting, filling with locked things, and the timing of starter packs and later offers.
 * Cases on GameTest set modules by hand through Configure, while those on StoreTest first start
 * the game with a chosen set of content. What the pack manager answers depends on the clock, the
 * store and what the player already owns, so the order of showing, granting, advancing the clock
 * and asking matters. Grants are checked by their effect on currency, worlds, blocks and clothes.
 */
#include "gifts/packs/offer_pack_definition.h"

#include <list>

#include "common/core/conversions.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/managers/total_playtime_manager.h"
#include "gifts/packs/dynamic_offer_pack_manager.h"
#include "gifts/packs/starter_pack_state.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_manager.h"
#include "player/looks/clothes_settings_module.h"
#include "ports/soft_currency.h"
#include "screens/loading/loading_state.h"
#include "tests/worlds/play.h"
#include "worlds/storage/player_worlds.h"

namespace {
using namespace Play;

struct PacksTest : GameTest {
  /// Gives the module its default settings, except for `values`.
  template <class Module>
  Common::Model::Settings& Configure(const std::map<std::string, int>& values) {
    auto& module = Gameplay::ModelManager::Of<Module>();
    Common::Model::ModelDescription description("");
    // The module has to describe its settings before the defaults can be taken from that
    // description; the entries of values then replace single defaults.
    module.FillModelDescription(description);
    auto& own = settings.emplace_back(description.GetDefaultSettings());
    for (const auto& [key, value] : values) own.SetInt(key, value);
    module.AssignSettings(own);
    return own;
  }
  // A std::list doesn't move its elements when it grows, so a reference returned by Configure
  // stays valid after another module is configured.
  std::list<Common::Model::Settings> settings;
};

TEST_F(PacksTest, PacksAreReadFromTextAndWrittenBackWithoutMalformedItems) {
  // Each pair is a text and what remains after reading and writing it. A bad id is dropped from
  // its list, so "Blocks:4,x,99999999" leaves "Blocks:4", while a bad number or flag becomes 0 or
  // False and its item stays. Parts of an unknown kind vanish entirely.
  for (auto [text, read] : std::initializer_list<std::pair<const char*, const char*>>{
           {"SoftCurrency:250|NoAds:True", "SoftCurrency:250|NoAds:True"},
           {"Blocks:4,17|Clothes:3|WorldItem:shop.snow",
            "Blocks:4,17|Clothes:3|WorldItem:shop.snow"},
           {"None:x|SoftCurrency:5", "SoftCurrency:5"},
           {"Blocks:", "Blocks:"},
           {"Blocks:4,x,99999999", "Blocks:4"},
           {"AditionalBlocks:many|AllBlocks:maybe", "AditionalBlocks:0|AllBlocks:False"},
           {"GoldDoubler:1.5", "GoldDoubler:1.5"},
           {"SoftCurrency", "SoftCurrency:0"},
           {"nonsense|:|", ""},
           {"", ""}})
    EXPECT_EQ(OfferPackDefinition(text).ToParsable(), read) << text;
}

TEST_F(PacksTest, APackIsGivenOnlyIfItsPriceCanBePaid) {
  auto& tickets = Manager::Get<TicketsManager>();
  tickets.AddTickets(7);
  SoftCurrency::get().OnSoftCurrencyChange(50);
  std::string paid;
  // All prices are tried on the same wallet, and each adds a 1 or 0 to paid. "Tickets:5" takes 7
  // tickets down to 2, so the same price in another spelling then fails; "Coins:40" leaves 10 of
  // the 50 coins.
  for (const char* price : {"", "Tickets:5", "tickets: 5", "Coins:40", "Video:1", "Pearls:3"}) {
    bool given = false;
    PackPrice(price).Pay([&] { given = true; });
    // Time passes before given is read, so that a payment which is confirmed after Pay has
    // returned still counts.
    Pass(0.3);
    paid += std::to_string(given);
  }
  EXPECT_EQ(paid, "110111") << "too few tickets are left for the third; the last one is free";
  EXPECT_EQ(tickets.ownedTickets(), 2);
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), 10);
}

TEST_F(PacksTest, EveryKindOfItemHasATitleAndCanBeGranted) {
  // The kinds come from the named values of the enum, so a kind added there is tested without a
  // change here.
  for (const auto& kind : NamedValues(PackItemType())) {
    auto item = PackFactory::GetData(kind.value);
    // None must be the one kind without an item. For the others a null would be used below, hence
    // the assertion.
    ASSERT_EQ(item != nullptr, kind.value != PackItemType::None);
    if (!item) continue;
    item->FillWithRandom();
    // Random content may be valid or not, so the result is ignored; the call only has to work for
    // the kind, as does Pictures below.
    item->IsValid();
    EXPECT_NE(item->Title(), "") << kind.name;
    item->Pictures();
    item->GrantItem();
  }
  EXPECT_EQ(engine::Store::GetInt("overrideblocksadsnumber"), 1);
  EXPECT_GT(SoftCurrency::get().GetSoftCurrency(), 0);
}

TEST_F(PacksTest, SurprisePacksContainOnlyLockedItems) {
  using enum PackItemType;
  // Builds a new pack on every call and counts its items. A kind with nothing left to unlock adds
  // no item, so the count falls as the player gets more.
  auto surprise = [] {
    return OfferPackDefinition::FillWithPseudoRandom({Clothes, Blocks, WorldItem}).packItems.size();
  };
  EXPECT_EQ(surprise(), 0u) << "here all clothes and blocks are free";

  Configure<Common::Managers::ClothesSettingsModule>({});
  Configure<Common::Managers::BlocksUnlockingModule>({{"blocks.unlocking.type", 0}});
  struct : SoftCurrency {
    int BlockCost(std::uint16_t) override { return 10; }
  } shop;
  EXPECT_EQ(surprise(), 2u);
  auto& items = PlayerData::get().playerItems;
  // The heads alone are enough to leave no clothes for a pack. After the next loop only block ids
  // below 3 can still be locked, so the count drops from 2 to 1, and unlocking those as well makes
  // it 0.
  for (int skin = 0; skin < 500; ++skin) items.UnlockItemById(engine::Join(skin, ".Head"), false);
  for (int block = 3; block < 2000; ++block) items.OnBlockUnlock(block, false);
  EXPECT_EQ(surprise(), 1u) << "two blocks in place of five";
  for (int block = 0; block < 3; ++block) items.OnBlockUnlock(block, false);
  EXPECT_EQ(surprise(), 0u);
}

TEST_F(PacksTest, APackWithUnlimitedShowsOpensByItselfAndHasNoButton) {
  auto& own =
      Configure<Common::Managers::OfferSettingsModule>({{"starterpack.nrofpacks", 2},
                                                        {"starterpack.0.shows", -1},
                                                        {"starterpack.delayafterstart", -1}});
  // Configure takes only integers, so the flag and the texts are set through the reference it
  // returned, before the manager is first asked for a pack.
  own.SetBool("dynamicstarterpack.enabled", true);
  own.SetString("starterpack.0.awards", "SoftCurrency:1");
  own.SetString("starterpack.1.awards", "SoftCurrency:2");
  auto& packs = Manager::Get<OfferPackManager>();
  // Each pass is one day: the pack may open, is shown, and may not open again until 86400 s have
  // gone by. Its number stays 0, because a pack with unlimited shows doesn't make way for the
  // second one.
  for (int day = 0; day < 3; ++day) {
    ASSERT_TRUE(packs.ShouldShowStarterPack());
    EXPECT_EQ(packs.GetStarterPack()->number, 0);
    packs.OnStarterShow();
    EXPECT_FALSE(packs.ShouldShowStarterPack());
    EXPECT_FALSE(packs.ShouldShowPackButton());
    engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + 86400);
  }
  auto& firstRun = engine::CreateObject("packs").Add<DynamicOfferPackManager>();
  firstRun.skipShowingOnFirstRun = true;
  // Each Init acts as one run of the game: the first offers nothing because of the flag set above,
  // the second offers the pack.
  for (bool offered : {false, true}) {
    firstRun.Init();
    EXPECT_EQ(firstRun.GetStarterPack().has_value(), offered);
  }
}

/// The game with the single starter pack of tests/gifts/packs/single-starter/.
struct StarterPack : StoreTest {
  StarterPack() {
    // The hour of earlier play has to be in the store before the game starts; the delays of the
    // packs are measured against it.
    engine::Store::Set(Common::Managers::TotalPlaytimeManager::TOTAL_PLAYTIME_PREF_KEY, 3600);
    Start("../tests/gifts/packs/single-starter");
  }
  static OfferPackManager& Packs() { return Manager::Get<OfferPackManager>(); }
  static void AdvanceClock(int seconds) {
    engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + seconds);
  }
};

TEST_F(StarterPack, ReopensUntilItExpiresAndIsFollowedBySurprisePacks) {
  EXPECT_FALSE(Packs().GetCurrentOffer());
  ASSERT_TRUE(Packs().ShouldShowStarterPack());
  Packs().OnStarterShow();
  // The limit itself doesn't count: after exactly 600 s the pack has just its button, and one
  // second later it may open by itself again.
  AdvanceClock(600);
  EXPECT_FALSE(Packs().ShouldShowStarterPack());
  EXPECT_TRUE(Packs().ShouldShowPackButton());
  EXPECT_EQ(Packs().GetSecondsToEnd(), 7200 - 600);
  AdvanceClock(1);
  EXPECT_TRUE(Packs().ShouldShowStarterPack());
  // Now 600 + 1 + 7200 = 7801 s have passed since the first show, more than the 7200 s the pack
  // lasts.
  AdvanceClock(7200);
  EXPECT_FALSE(Packs().GetStarterPack());

  ASSERT_TRUE(Packs().ShouldShowOfferPack());
  Packs().OnOfferPackShown();
  EXPECT_FALSE(Packs().ShouldShowOfferPack());
  Packs().GrantPack(*Packs().GetCurrentOffer());
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), 5000);
  // The steps add up: no time, a day back, forward to the moment of the grant, then 86399 s on.
  // Turning the clock back brings no new offer, and the single second after the loop completes the
  // day.
  for (int seconds : {0, -86400, 86400, 86399}) {
    AdvanceClock(seconds);
    EXPECT_FALSE(Packs().GetCurrentOffer()) << "one for each day, " << seconds;
  }
  AdvanceClock(1);
  EXPECT_TRUE(Packs().GetCurrentOffer());
}

TEST_F(StarterPack, OpensOverThePauseMenuInTheConfiguredColoursAndIsGivenOnce) {
  auto& stats = Manager::Get<Common::Managers::StatsManager>();
  States::OpenMenu();
  Pass(0.5);
  ASSERT_EQ(Do("screen"), "States.StarterPackState");
  auto& screen = Manager::Get<StateMachineManager>().GetStateInstance<States::StarterPackState>();
  EXPECT_EQ(screen.connector()->colorItems.at(0)->color, screen.girlColor);
  EXPECT_EQ(screen.connector()->packBackground->sprite,
            engine::Load<engine::Sprite>(screen.girlBGpath));
  Do("press buyPackButton");
  Pass(0.5);
  EXPECT_EQ(Do("screen"), "States.PauseState");
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), 22) << "the second of the configured packs";
  EXPECT_NE(stats.DequeueToJSON().find("pebblewick.starterpack_FEMALE"), std::string::npos);
  // These 601 s would reopen a pack that wasn't bought, as in the test above; a bought one stays
  // away.
  AdvanceClock(601);
  EXPECT_FALSE(Packs().GetStarterPack());
  EXPECT_FALSE(Packs().ShouldShowOfferPack());
  // With 3600 s of earlier play, 1400 of the 5000 s remain. The 601 s above were too few, but 601
  // + 1000 = 1601 s are enough.
  AdvanceClock(1000);
  EXPECT_TRUE(Packs().ShouldShowOfferPack()) << "its delay of 5000 s, less the play time, is over";
}

struct EditionPacks : StoreTest {
  static std::string Surprise(PackItemType kind) {
    return OfferPackDefinition::FillWithPseudoRandom({kind}).ToParsable();
  }
};

TEST_F(EditionPacks, ASurprisePackContainsTheMostExpensiveUnboughtWorld) {
  StartGame("world-shop");
  // Granting the world at the end of a pass makes it bought, so the next pass gets the next most
  // expensive one.
  for (std::string world : {"shop.castle", "shop.snow"}) {  // the most expensive world first
    const std::string pack = Surprise(PackItemType::WorldItem);
    EXPECT_EQ(pack, "WorldItem:" + world);
    for (const auto& item : OfferPackDefinition(pack).packItems) {
      EXPECT_NE(item->Title(), "A new world");
      item->GrantItem();
    }
  }
}

TEST_F(EditionPacks, PacksWithNothingNewForThePlayerAreSkipped) {
  engine::Store::Set(Common::Managers::TotalPlaytimeManager::TOTAL_PLAYTIME_PREF_KEY, 3600);
  StartGame("world-shop");
  Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
  WaitForWorld();
  auto& packs = Manager::Get<OfferPackManager>();
  ASSERT_TRUE(packs.GetStarterPack());
  EXPECT_EQ(packs.GetStarterPack()->number, 0);
  // The first pack now has nothing new to give, so the manager moves to number 1 at once, without
  // a show or a step of the clock.
  PlayerWorlds::OnWorldBought("shop.flat");
  EXPECT_EQ(packs.GetStarterPack()->number, 1);
  packs.GrantPack(*packs.GetStarterPack());
  EXPECT_TRUE(PlayerWorlds::IsWorldBought("shop.snow"));
  EXPECT_TRUE(PlayerData::get().playerItems.IsBlockUnlocked(48));
}

TEST_F(EditionPacks, ASurprisePackContainsLockedClothes) {
  Start("wardrobe");
  const std::string pack = Surprise(PackItemType::Clothes);
  ASSERT_NE(pack, "");
  OfferPackDefinition(pack).packItems[0]->GrantItem();
  // The first 8 characters are "Clothes:", so what follows them is the id; "Clothes:12" would give
  // "12.Body".
  EXPECT_TRUE(PlayerData::get().playerItems.IsItemUnlocked(pack.substr(8) + ".Body"));
}

TEST_F(EditionPacks, AllClothesOfTheWardrobesPacksExist) {
  Start("wardrobe");
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::OfferSettingsModule>();
  std::size_t outfits = 0;
  for (int number = 0; number < rules.GetNrOfDynamicStarterPacks(); ++number) {
    const std::string awards = rules.GetActiveStarterPack(number);
    for (const auto text : Split(awards, '|')) {
      if (!text.starts_with("Clothes:")) continue;
      // Ids are separated by commas: "Clothes:3,5" has one comma and so two ids. An id that
      // doesn't exist brings no pictures, as "Clothes:99" shows below, and would make the count
      // too small.
      const auto ids = 1 + std::size_t(std::ranges::count(text, ','));
      const OfferPackDefinition pack(text);
      EXPECT_EQ(pack.packItems[0]->Pictures().size(), ids * std::size(BodyParts)) << text;
      outfits += ids;
    }
  }
  // Without this the test would also pass if no pack held any clothes.
  EXPECT_GT(outfits, 0u);
  const OfferPackDefinition unknown("Clothes:99");
  EXPECT_TRUE(unknown.packItems[0]->Pictures().empty());
  EXPECT_FALSE(unknown.IsValid());
}
}  // namespace
