// Tests of the edition "wardrobe" with its accessories, coins and levels. They run the whole game.
#include "economy/publisher/platform.h"
#include "engine/graphics/renderer.h"
#include "player/dressup/dressup_state.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "ports/soft_currency.h"
#include "quests/quest_targets.h"
#include "tests/worlds/play.h"
#include "worlds/daily_event_manager.h"

namespace {
using namespace Play;
using Placement = DressupSkin::Placement;
using States::DressupState;

// Plays the dress-up screen inside the running game: the fixture starts the edition, hands items
// to the screen's state, and the tests read the outcome from the figure's models, the coin
// balance, the quests and the store. Its tests begin with the screen already open, which the
// constructor checks. Open and Close change the state and then let a tenth of a second pass, so a
// test that wants to see what survives must close the screen first. The reward test at the end
// doesn't use this fixture, because it has to change the store before the game starts.
struct Wardrobe : EngineTest {
  Wardrobe() {
    Start("wardrobe");
    EXPECT_TRUE(Manager::Get<StateMachineManager>().IsCurrentStateA<DressupState>());
    // An error that is only logged would not stop the start, so the log itself is searched and
    // printed whole on failure.
    EXPECT_EQ(log.find("error: "), std::string::npos) << log;
  }
  static DressupState& Screen() {
    return Manager::Get<StateMachineManager>().GetStateInstance<DressupState>();
  }
  static PlayerGraphic& Figure() { return *Player::Figure(); }
  void Open() {
    Manager::Get<StateMachineManager>().PushState<DressupState>();
    Pass(0.1);
  }
  void Close() {
    States::ReturnToPlay();
    Pass(0.1);
  }
  // The number is the position within the placement's list, not the item's id: the first hair has
  // number 0 but id 20.
  static const DressupSkin& Item(Placement placement, int number) {
    return *DressupSkinList::instance->At(placement).at(number);
  }
  // An accessory goes to the screen with its id and its skin. Clothes for a body part are passed
  // in the tests below as an id, a null skin and a BodyPart.
  static void Press(const DressupSkin& item) { Screen().OnItem({item.id, &item}); }
  /// Whether the player's figure shows this item.
  static bool Wears(const DressupSkin& item) {
    // Only the meshes are compared, so two items that shared a mesh could not be told apart here.
    for (auto* model :
         Figure().graphicRepresentation->GetAllInChildren<engine::Model>(engine::Search::All))
      if (model->mesh == item.model) return true;
    return false;
  }
  static int Coins() { return SoftCurrency::get().GetSoftCurrency(); }
};

TEST_F(Wardrobe, ANewPlayerHasHairAndShoes) {
  EXPECT_TRUE(Wears(Item(Placement::Hair, 0)));
  EXPECT_TRUE(Wears(Item(Placement::Shoes, 0)));
  // An index of -1 stands for a placement with nothing in it.
  EXPECT_EQ(DressupClothesPlacement::GetSkinIndex(Placement::Hat), -1);
  EXPECT_EQ(Figure().head->Get<engine::Renderer>()->materials.at(0)->texture->path,
            "skins/heads/freckles");
  EXPECT_EQ(DressupSkinList::instance->possibleSkins.size(), 24);
  EXPECT_EQ(Item(Placement::Hair, 0).id, 20) << "the ids of accessories follow those of the skins";
}

TEST_F(Wardrobe, TheFirstPressTriesAPieceOnAndTheSecondBuysIt) {
  const DressupSkin &beads = Item(Placement::Necklace, 0), &cherries = Item(Placement::Earrings, 0);
  // Coins, wardrobe value and quest steps are read before the purchase, since the checks below
  // compare against them. The beads cost 50: the first press leaves the coins alone, the second
  // takes 50 and raises the wardrobe's value by the same 50.
  const int coins = Coins(), worth = Screen().GetWardrobeValue();
  const int left = QuestTargets::StepsLeft(QuestType::BuyXClothes);
  EXPECT_GT(left, 3) << "worlds can ask for clothes";
  const auto kinds = QuestKinds::All();
  // Counts the kinds whose questType is this one; a second entry for the same type would fail
  // here.
  EXPECT_EQ(std::ranges::count(kinds, QuestType::BuyXClothes, &QuestKind::questType), 1);
  Press(beads);
  EXPECT_TRUE(Wears(beads));
  EXPECT_EQ(Coins(), coins);
  Press(beads);
  EXPECT_EQ(Coins(), coins - 50);
  EXPECT_EQ(Screen().GetWardrobeValue(), worth + 50);
  EXPECT_EQ(QuestTargets::StepsLeft(QuestType::BuyXClothes), left - 1);
  Press(cherries);  // tries them on without buying
  Close();
  EXPECT_TRUE(Wears(beads));
  EXPECT_FALSE(Wears(cherries));

  Open();
  // Another necklace takes the place of the beads. The next press on the beads only puts them back
  // on, since they are owned but not worn at that moment; the press after that finds them worn and
  // takes them off.
  Press(Item(Placement::Necklace, 1));
  Press(beads);
  EXPECT_TRUE(Wears(beads)) << "the player's own piece comes back after another was tried on";
  Press(beads);
  Close();
  EXPECT_FALSE(Wears(beads)) << "pressing a worn piece takes it off";
  EXPECT_EQ(DressupClothesPlacement::GetSkinIndex(Placement::Necklace), -1);
}

TEST_F(Wardrobe, APieceIsBoughtOnlyByTwoPressesInARow) {
  const int coins = Coins();
  Press(Item(Placement::Hair, 1));
  Press(Item(Placement::Hair, 0));  // the player already owns this hair
  // The press on the owned hair broke the sequence, so this one counts as a first press again and
  // costs nothing.
  Press(Item(Placement::Hair, 1));
  EXPECT_EQ(Coins(), coins);
}

TEST_F(Wardrobe, ClothesFromTheWardrobeHaveTheirOwnStoreKeys) {
  // Clothes for body parts follow the same two steps as accessories: the first call tries number 7
  // on and the second buys it.
  for (int i = 0; i < 2; ++i) Screen().OnItem({7, nullptr, BodyPart::Body});
  for (int i = 0; i < 2; ++i) Press(Item(Placement::Hair, 1));
  EXPECT_EQ(engine::Store::GetInt("dressup.savedBody"), 7);
  // Nobody pressed a head. The value 1 comes with the hairstyle, which brings its own face.
  EXPECT_EQ(engine::Store::GetInt("dressup.savedHead"), 1);
  EXPECT_FALSE(engine::Store::Has("clothes.body"));
  // These messages change only what the figure shows. It ends up with hair 2, while hair 1, the
  // bought one, stays selected.
  for (int i = 0; i < 3; ++i) Figure().graphicRepresentation->Send("NextHair");
  EXPECT_TRUE(Wears(Item(Placement::Hair, 2)));
  EXPECT_TRUE(DressupClothesPlacement::IsSelected(Item(Placement::Hair, 1)));
}

TEST_F(Wardrobe, AnAdGivesFreeCoinsOnlyOnceInAWhile) {
  const int coins = Coins();
  // The second click comes five seconds after the first, too early for another reward, so the
  // balance rises by 30 and not by 60.
  for (int i = 0; i < 2; ++i) {
    Screen().connector()->watchAdForCoins->Click();
    Pass(5);
  }
  EXPECT_EQ(Coins(), coins + 30);
}

TEST_F(Wardrobe, ClothesThatWereNotBoughtAreTakenOff) {
  Press(Item(Placement::Hair, 1));
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Head), 1) << "each hairstyle has its own face";
  Screen().OnItem({7, nullptr, BodyPart::Body});
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Body), 7);
  Screen().OnItem({0, nullptr, BodyPart::Legs});  // the player owns these, so they are kept
  // Closing drops the hair and the body that were only tried on. The head must go back to 0
  // together with the hair, or the figure would keep the face of a hairstyle it no longer has.
  Close();
  EXPECT_TRUE(Wears(Item(Placement::Hair, 0)));
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Head), 0);
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Body), 0);
}

TEST_F(Wardrobe, TheMarkIsOnWhatTheFigureHasOn) {
  // Lists the keys of the tiles whose mark is active, each followed by a space. Comparing the
  // whole string therefore also proves that no second tile is marked. The short wait comes first
  // so that the screen can update its tiles.
  auto marked = [this] {
    Pass(0.1);
    std::string keys;
    for (auto* tile : engine::FindAll<DressupClothingItem>())
      if (tile->boughtImage->Active()) keys += tile->piece.Key() + " ";
    return keys;
  };
  Screen().FillWithItems(3);
  EXPECT_EQ(marked(), "0.Body ");
  Screen().OnItem({7, nullptr, BodyPart::Body});
  EXPECT_EQ(marked(), "7.Body ") << "tried on";
  // Going to another category and back fills the list anew, so the mark has to come from what the
  // figure wears and not from the tile that was pressed.
  Screen().FillWithItems(4);
  Screen().FillWithItems(3);
  EXPECT_EQ(marked(), "7.Body ") << "still tried on";
  Close();
  Open();
  Screen().FillWithItems(3);
  EXPECT_EQ(marked(), "0.Body ");
}

TEST_F(Wardrobe, APieceNeedsCoinsAndALevel) {
  const DressupSkin &wizard = Item(Placement::Hat, 3), &cap = Item(Placement::Hat, 0);
  Press(wizard);
  EXPECT_FALSE(Wears(wizard)) << "the player's level is too low";
  // Runs four times, which lifts the level far enough for the hat.
  for (int i = 1; i < 5; ++i) Manager::Get<ProgressManager>().IncreaseLevel();
  // Sets the balance to exactly 40 whatever it was before: with 90 coins, for example, the change
  // is -50.
  SoftCurrency::get().OnSoftCurrencyChange(40 - Coins());
  for (int i = 0; i < 2; ++i) Press(wizard);
  EXPECT_TRUE(Wears(wizard)) << "tried on without buying";
  for (int i = 0; i < 2; ++i) Press(cap);
  EXPECT_EQ(Coins(), 40) << "the player has too few coins";
  Pass(0.1);
  EXPECT_EQ(Do("screen"), "States.CurrencyShopState");
  // The shop opened on top of the wardrobe, so it is popped before Close leaves the wardrobe
  // itself.
  Manager::Get<StateMachineManager>().PopState();
  Pass(0.1);
  Close();
  EXPECT_FALSE(Wears(cap));
}

TEST_F(Wardrobe, OpeningACategoryChangesNoStoredData) {
  // With the key gone, a write during the calls below would bring it back and be noticed.
  engine::Store::Delete("player.equipment");
  Screen().FillWithItems(3);
  Screen().GetWardrobeValue();
  Pass(0.2);
  EXPECT_FALSE(engine::Store::Has("player.equipment"));
}

TEST_F(Wardrobe, AnimalsNearThePlayerGiveHimCoinsForHisClothes) {
  Close();
  auto animal = engine::Template::FromText(
      R"(<object name="goat"> <ReactingOnClothes rangeToReact="2" reactCooldown="10"/> </object>)",
      "goat");
  engine::Object& goat = Instantiate(*animal);
  const int coins = Coins();
  goat.SetPosition(Figure().Owner().Position() + engine::vec3(5, 0, 0));
  Pass(1);
  EXPECT_EQ(Coins(), coins) << "too far away";
  goat.SetPosition(Figure().Owner().Position() + engine::vec3(1, 0, 0));
  // One reaction fits into these nine seconds, as the cooldown is 10. The two seconds that follow
  // bring the total to eleven, enough for a second reaction and another 5 coins.
  Pass(9);
  EXPECT_EQ(Coins(), coins + 5);
  // The goat stands one unit from the player along +x, so looking at him means a forward direction
  // with x close to -1.
  EXPECT_GT(goat.Forward().x, -1.01f);
  EXPECT_LT(goat.Forward().x, -0.99f) << "it looks at the player";
  Pass(2);
  EXPECT_EQ(Coins(), coins + 10);
}

TEST(WardrobeEvent, TheRewardIsPaidBeforeThePopupAndCanBeDoubledOnce) {
  struct Game : StoreTest {
    // The base class is a test and leaves TestBody abstract; an empty body is needed to create the
    // object by hand.
    void TestBody() override {}
  } game;
  // Stores yesterday as the last day played. Adding 6 instead of subtracting 1 avoids a negative
  // day: day 0 gives 6, day 3 gives 2.
  engine::Store::Set("Dressup.lastDayPlayed", (DailyEventManager::currentDay() + 6) % 7);
  Start("wardrobe");
  ASSERT_EQ(Do("screen"), "States.GenericPopupState");
  const int coins = SoftCurrency::get().GetSoftCurrency();
  EXPECT_EQ(coins, 500) << "the coins were paid before the popup opened";
  // Accepts the video but doesn't end it. The request is kept because the test must hand the same
  // string back when it reports success.
  struct : Tolvane::IPlatform {
    std::string request;
    bool ShowRewardedVideoAd(const std::string& asked) override {
      request = asked;
      return true;
    }
  } platform;
  Do("press rightButton");
  Pass(0.2);
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), coins) << "the video hasn't ended yet";
  Tolvane::NativeMsgReceiver::OnRewardedVideoAdSuccess(platform.request);
  Pass(0.2);
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), coins + 200);
  Do("press leftButton");
  Pass(0.2);
  EXPECT_EQ(Do("screen"), "States.DressupState");
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), coins + 200);
}

TEST_F(Wardrobe, TheEndOfAnEventIsShownOnce) {
  auto& events = Manager::Get<DailyEventManager>();
  EXPECT_FALSE(events.ShouldShowEventOver()) << "this is the player's first day";
  EXPECT_EQ(engine::Store::GetInt("Dressup.lastDayPlayed"), DailyEventManager::currentDay());

  auto passDays = [](int days) {
    // Moves on from the present time of the clock, so successive calls add up.
    engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + days * 86400.0);
  };
  passDays(1);
  EXPECT_FALSE(events.ShouldShowEventOver()) << "it is checked once per run of the game";
  // A new manager stands for a new run of the game. Counted from the first day, the clock reads 1,
  // 1, 0, 1, -2, 1 and 8 days. Only a day later than the last paid one pays, so turning the clock
  // back and forth gains nothing, while a full week later counts although the weekday is the same.
  for (const auto& [days, paid] : std::initializer_list<std::pair<int, bool>>{
           {0, true}, {0, false}, {-1, false}, {1, false}, {-3, false}, {3, false}, {7, true}}) {
    passDays(days);
    auto& nextRun = engine::CreateObject("next run").Add<DailyEventManager>();
    EXPECT_EQ(nextRun.ShouldShowEventOver(), paid) << days << " days later";
  }
}

}  // namespace
