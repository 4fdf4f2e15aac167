// Tests of the clothes panel and the clothes screen. They run the whole game.
#include "engine/core/scene.h"
#include "framework/config/model_manager.h"
#include "player/inventory/player_data.h"
#include "player/looks/change_clothes_state.h"
#include "player/looks/clothes_settings_module.h"
#include "player/looks/clothes_unlock_rules.h"
#include "player/player.h"
#include "ports/soft_currency.h"
#include "screens/loading/loading_state.h"
#include "screens/pause/pause_state.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using ClothesUnlockRules::AdsNeededForItem;
using engine::Object, engine::Store::GetInt;
using States::ChangeClothesState, States::PauseState;

struct Clothes : EngineTest {
  Clothes() { Start(); }
  static PlayerGraphic& Figure() { return *Player::Figure(); }
  // Opens the pause screen directly at the clothes. The panel exists after the short pass, and the
  // reference is meant for use until Close.
  ClothesFragment& Open() {
    auto parameter = std::make_shared<States::PauseStateStartParameter>();
    parameter->categoryToOpen = "Clothes";
    Manager::Get<StateMachineManager>().PushState<PauseState>(parameter);
    Pass(0.1);
    return *engine::FindFirst<ClothesFragment>();
  }
  void Close() {
    States::ReturnToPlay();
    Pass(0.1);
  }
  /// Resets the clothes' configuration to its defaults, except for these values.
  void Configure(const std::map<std::string, int>& values) {
    auto& module = Gameplay::ModelManager::Of<Common::Managers::ClothesSettingsModule>();
    Common::Model::ModelDescription description("");
    module.FillModelDescription(description);
    settings = description.GetDefaultSettings();
    // Starting from the defaults drops the values of an earlier call, so an empty map is enough to
    // switch a changed option back.
    for (const auto& [key, value] : values) settings.SetInt(key, value);
    module.AssignSettings(settings);
  }
  Common::Model::Settings settings;
};

TEST_F(Clothes, ThePlayersOwnFigureTriesOnChosenClothesAtOnce) {
  Object& body = *Figure().graphicRepresentation;
  // The panel shows the real figure and not a copy, so the parent and the place are noted to check
  // that closing puts it back.
  Object* home = body.Parent();
  const engine::vec3 place = body.Position();
  ClothesFragment& panel = Open();
  EXPECT_TRUE(body.IsInside(panel.preview->World()));
  EXPECT_TRUE(body.Active());
  panel.Choose(BodyPart::Body, 5);
  panel.Choose(BodyPart::Legs, 19);
  Close();
  EXPECT_EQ(body.Parent(), home);
  EXPECT_LT(glm::distance(body.Position(), place), 0.01f);
  EXPECT_EQ(GetInt("clothes.body"), 5);
  EXPECT_EQ(GetInt("clothes.legs"), 19);
  EXPECT_EQ(GetInt("clothes.head"), 0);
  // The figure must be back on the game's scaled time after the panel has closed.
  EXPECT_FALSE(Figure().animator()->unscaled);
}

TEST_F(Clothes, ClosingTheWorldDestroysTheFigureInTheOpenClothesPanel) {
  Open();
  // A Ref turns null when its object is destroyed, which the last check relies on. The figure is
  // in the panel's preview when the scene is unloaded, so it has to be destroyed there too.
  engine::Ref<Object> body = Figure().graphicRepresentation;
  engine::Scenes::Unload("Gameplay");
  Pass(0.1);
  Close();
  EXPECT_FALSE(body);
}

TEST_F(Clothes, CanBeBoughtPieceByPiece) {
  struct Coins : SoftCurrency {
    int owned = 70;
    int GetSoftCurrency() override { return owned; }
    int ClothesCost(const std::string&) override { return 50; }
    // Takes the coins before it reports the purchase. Without enough coins it calls none of the
    // callbacks, and the clothes must stay as they were.
    void TryToBuySomething(int price, const Action& bought, const Action&, const Action&) override {
      if (owned < price) return;
      owned -= price;
      bought();
    }
  } coins;
  Configure({{"clothes.unlocking.type", 0}});
  ClothesFragment& panel = Open();
  // The first piece leaves 70 - 50 = 20 coins, too few for the second. The same skin number is
  // used for both, so this also shows that body and legs are unlocked separately.
  panel.Choose(BodyPart::Body, 3);
  EXPECT_EQ(coins.owned, 20);
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Body), 3);
  panel.Choose(BodyPart::Legs, 3);
  EXPECT_EQ(coins.owned, 20) << "too expensive";
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Legs), 0);
  EXPECT_TRUE(PlayerData::get().playerItems.IsItemUnlocked("3.Body"));
  EXPECT_FALSE(PlayerData::get().playerItems.IsItemUnlocked("3.Legs"));
}

TEST_F(Clothes, AWatchedVideoUnlocksTwoSkins) {
  Configure({});
  // Each video opens a pair of skins, so skin n needs n / 2 of them, rounded down: 19 needs 9. The
  // result may be negative for skins that are already open, hence the max with 0.
  for (auto [skin, videos] : {std::pair(0, 0), {1, 0}, {2, 1}, {3, 1}, {4, 2}, {19, 9}})
    EXPECT_EQ(std::max(AdsNeededForItem(skin), 0), videos) << skin;
  ClothesUnlockRules::OnVideoWatched();
  EXPECT_LE(AdsNeededForItem(3), 0);
  // One watched video is subtracted: skin 4 needed two and now needs one.
  EXPECT_EQ(AdsNeededForItem(4), 1);
  Configure({{"clothes.adsUnlock", 0}});
  EXPECT_EQ(AdsNeededForItem(19), 0) << "videos unlock nothing";
  Configure({});
  engine::Store::Set("overrideclothesadsnumber", 1);
  EXPECT_EQ(AdsNeededForItem(19), 0) << "a purchased pack unlocked all clothes";
}

TEST_F(Clothes, TheClothesScreenOpensWhenThePlayerFirstEntersAWorld) {
  // The mark that the screen was shown is stored, so it is deleted to make this the first visit.
  engine::Store::Delete("hasShownClothsChanging");
  auto& screens = Manager::Get<StateMachineManager>();
  auto enter = [&] {
    screens.SetState<States::LoadLevelState>();
    Pass(4);
  };
  enter();
  // Must stop the test on failure, because the next lines use the connector of this state.
  ASSERT_TRUE(screens.IsCurrentStateA<ChangeClothesState>());
  auto& view = *screens.GetStateInstance<ChangeClothesState>().connector();
  view.clothes->Choose(BodyPart::Head, 7);
  view.applyButton->Click();
  Pass(0.1);
  // Applying the clothes leads to the choice of a pet, which has to be applied as well before play
  // begins.
  EXPECT_EQ(Do("screen"), "States.ChangePetState");
  Do("press applyButton");
  Pass(0.1);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(Figure().GetCurrentCloth(BodyPart::Head), 7);
  enter();
  EXPECT_TRUE(States::IsPlaying()) << "the screen opens only once";
}

}  // namespace
