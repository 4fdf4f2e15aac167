// Tests of the menu's blocks panel, in which the player selects a block. They run the whole game.
#include "player/inventory/blocks_fragment.h"

#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/scroll_view.h"
#include "engine/input/devices.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "ports/soft_currency.h"
#include "screens/pause/pause_state.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using Common::Managers::BlocksUnlockingModule;
using Dunmarl::Category, Dunmarl::ExampleInventory;
using States::PauseState;

// A purse for the tests, in which each block costs 10 coins. A purchase succeeds at once if there
// are enough coins; otherwise none of the callbacks is called and the coins stay.
struct Coins : SoftCurrency {
  int owned = 0;
  int GetSoftCurrency() override { return owned; }
  int BlockCost(std::uint16_t) override { return 10; }
  void TryToBuySomething(int price, const Action& bought, const Action&, const Action&) override {
    if (owned < price) return;
    owned -= price;
    bought();
  }
};

/// A catalogue with one recipe, which makes the trampoline block.
struct Recipes : CraftingCatalogue {
  // Block 1281 is the trampoline and 7 its craftable id. For other blocks -1 means that there is
  // no recipe.
  int GetCraftableIdFromBlock(std::uint16_t block) override { return block == 1281 ? 7 : -1; }
};

struct BlocksPanel : EngineTest {
  BlocksPanel() {
    Start();
    // Block 1 is the mark of an unchanged selection: tests compare with it after a press that must
    // not select.
    ExampleInventory::HeldBlock = 1;
    Open();
  }
  // Finds the panel again after each opening, so a test must not keep pointers to tiles from
  // before.
  void Open() {
    Manager::Get<StateMachineManager>().PushState<PauseState>();
    Pass(0.1);
    panel = engine::FindFirst<BlocksFragment>();
  }
  void Close() {
    Menu().OnReturn();
    Pass(0.1);
  }
  static PauseState& Menu() {
    return Manager::Get<StateMachineManager>().GetStateInstance<PauseState>();
  }
  /// Finds a tile of the panel by the name of its block.
  CraftItem& Tile(const std::string& name) {
    // A hidden tile counts as missing, so a test can expect the exception for a block that the
    // current tab doesn't show.
    engine::Object* tile = panel->contentHolder->Owner().Find(name);
    if (!tile || !tile->Active()) throw std::runtime_error("no tile " + name);
    return *tile->Get<CraftItem>();
  }
  void Press(const std::string& name) {
    Tile(name).Owner().Get<engine::Button>()->Click();
    Pass(0.1);
  }
  bool OffersMore() { return panel->unlockButton->Owner().Active(); }
  /// Resets the configuration to its defaults, which lock most blocks. `type` 0 unlocks them for
  /// coins, and 1 for watched videos.
  void Lock(int type) {
    // The module describes its own settings, and the defaults are taken from that description.
    // They must be assigned before the panel is updated, since the update shows which tiles are
    // locked.
    auto& module = Gameplay::ModelManager::Of<BlocksUnlockingModule>();
    Common::Model::ModelDescription description("");
    module.FillModelDescription(description);
    settings = description.GetDefaultSettings();
    settings.SetInt("blocks.unlocking.type", type);
    module.AssignSettings(settings);
    panel->UpdateFragment();
  }

  Common::Model::Settings settings;
  engine::Ref<BlocksFragment> panel;
};

TEST_F(BlocksPanel, AShortFingerDragSelectsTheBlockAndALongOneScrolls) {
  namespace Devices = engine::Devices;
  const auto& list = *panel->contentHolder->Owner().GetInParents<engine::ScrollView>();
  // Moves a finger from the tile in five steps within a quarter of a second and lifts it. The spot
  // is looked up on each call, because an earlier drag may have moved the tile.
  auto drag = [&](float pixels) {
    const engine::vec2 from = engine::Pointers::FindSpot(Tile("Bricks").Owner()).pixel;
    Devices::Touch(1, from);
    Pass(0.1);
    for (int i = 1; i <= 5; ++i) {
      Devices::Touch(1, from + engine::vec2(0, pixels * float(i) / 5));
      Pass(0.05);
    }
    Devices::Lift(1);
    Pass(0.3);
  };
  Pass(0.5);
  drag(150);
  EXPECT_EQ(ExampleInventory::HeldBlock, 1);
  // Position 1 is the top of the list.
  EXPECT_LT(list.Position().y, 1) << "it scrolled";
  Pass(2);  // a press on the gliding list would only stop it
  drag(14);
  // 22 is the block of the tile "Bricks": 14 pixels still count as a press.
  EXPECT_EQ(ExampleInventory::HeldBlock, 22);
}

TEST_F(BlocksPanel, EveryBlockHasAnIconAndATranslatedName) {
  std::size_t count = 0;
  for (const auto& [category, button, icon, block] : panel->tabs) {
    // Tabs that the game hides are skipped, as are hidden tiles below.
    if (!button->Owner().Active()) continue;
    panel->ChangeTab(category);
    for (engine::Object* tile : panel->contentHolder->Owner().Children()) {
      if (!tile->Active()) continue;
      ++count;
      const auto* item = tile->Get<CraftItem>();
      EXPECT_FALSE(item->Locked()) << tile->Name();
      EXPECT_TRUE(item->mainSprite->sprite) << tile->Name();
      // The default text is empty, so a missing translation shows up as an empty name.
      auto key = "block." + Common::Utils::Misc::CustomNameToKey(tile->Name());
      EXPECT_NE(Common::Managers::TranslationsManager::GetText(key, ""), "") << key;
    }
    EXPECT_FALSE(OffersMore());
  }
  // Guards against loops that pass because they found hardly any tiles.
  EXPECT_GT(count, 190);
}

TEST_F(BlocksPanel, SelectsABlockAndRemembersTabAndScrollPosition) {
  EXPECT_EQ(panel->currentCategory(), Category::basic);
  panel->scrollRect->SetPosition({0, 0.25f});
  Press("Granite");
  EXPECT_EQ(ExampleInventory::HeldBlock, 16);
  // Selecting a block closes the menu, so it has to be opened again below.
  EXPECT_TRUE(States::IsPlaying());

  Open();
  EXPECT_FLOAT_EQ(panel->scrollRect->Position().y, 0.25f);
  panel->ChangeTab(Category::furniture);
  // Another tab starts at the top instead of taking over the scroll position.
  EXPECT_EQ(panel->scrollRect->Position().y, 1);
  EXPECT_THROW(Tile("Granite"), std::runtime_error);
  Close();
  Open();
  EXPECT_EQ(panel->currentCategory(), Category::furniture);
}

TEST_F(BlocksPanel, BlocksCanBeBoughtOneByOneOrByCategory) {
  Coins coins;
  Lock(0);
  Press("Granite");
  EXPECT_TRUE(Tile("Granite").Locked()) << "too expensive";
  EXPECT_EQ(ExampleInventory::HeldBlock, 1);
  coins.owned = 10;
  Press("Granite");
  EXPECT_FALSE(Tile("Granite").Locked());
  EXPECT_TRUE(OffersMore());

  // Granite has been bought already, so it isn't part of the offer.
  const int left =
      static_cast<int>(BlocksController().GetVoxelsForCategory(Category::basic).size()) - 1;
  // With 20 blocks left, the price would be 200 coins less 20, which is 180 or 20 times 9. The
  // exact sum is given, so a higher price would fail and a lower one would leave coins over.
  coins.owned = left * 9;  // a whole category costs a tenth less
  panel->unlockButton->Click();
  Pass(0.3);
  EXPECT_EQ(coins.owned, left * 9) << "bought without a question";
  // The right button of the question confirms the purchase.
  engine::FindObject("rightButton")->Get<engine::Button>()->Click();
  Pass(0.3);
  EXPECT_EQ(coins.owned, 0);
  EXPECT_FALSE(Tile("Glass").Locked());
  EXPECT_FALSE(OffersMore());
  panel->ChangeTab(Category::organic);
  EXPECT_TRUE(OffersMore());
}

TEST_F(BlocksPanel, AWatchedVideoUnlocksTheNextBlocksOfACategory) {
  Lock(1);
  EXPECT_TRUE(OffersMore());
  BlocksController blocks;
  const auto& basic = blocks.GetVoxelsForCategory(Category::basic);
  // The first 16 blocks of this category, 0 to 15, are free.
  EXPECT_FALSE(Tile(basic.at(15)->VName).Locked());
  EXPECT_TRUE(Tile(basic.at(16)->VName).Locked());
  Press(basic.at(16)->VName);
  auto* offer = engine::FindFirst<States::WatchXAdsPopUpStateConnector>();
  ASSERT_TRUE(offer);
  // One video unlocks five blocks of the basic category and one of each of three others.
  EXPECT_EQ(offer->blocksToUnlockContainer->Children().size(), 5 + 1 + 1 + 1)
      << "of all categories";
  offer->unlockButton->Click();
  Pass(0.1);
  EXPECT_FALSE(Tile(basic.at(20)->VName).Locked());
  EXPECT_TRUE(Tile(basic.at(21)->VName).Locked());

  // One video has been watched, which opened blocks 16 to 20. Blocks 21 to 25 need one more and 26
  // a second one. In the organic category each video opens a single block, so block 4 is open and
  // block 7 needs three more.
  EXPECT_EQ(blocks.AdsToUnlock(Category::basic, 20), 0);
  EXPECT_EQ(blocks.AdsToUnlock(Category::basic, 21), 1);
  EXPECT_EQ(blocks.AdsToUnlock(Category::basic, 26), 2);
  EXPECT_EQ(blocks.AdsToUnlock(Category::organic, 4), 0);
  EXPECT_EQ(blocks.AdsToUnlock(Category::organic, 7), 3);
  // This stored value opens everything, however few videos were watched, and nothing is left to
  // offer.
  engine::Store::Set("overrideblocksadsnumber", 1);
  EXPECT_TRUE(blocks.IsCategoryFullyUnlocked(Category::organic));
  EXPECT_TRUE(blocks.VoxelsToNextUnlock().empty());
}

TEST_F(BlocksPanel, ABlockThatMustBeCraftedOpensTheCraftingPanel) {
  Recipes recipes;
  // The panel is opened again so that it is filled while the recipe exists.
  Close();
  Open();
  panel->ChangeTab(Category::craftable);
  EXPECT_THROW(Tile("Heart box"), std::runtime_error) << "no recipe makes one";
  // The player owns no trampoline yet, so the press leads to crafting and leaves the held block
  // alone.
  Press("Trampoline");
  EXPECT_EQ(Menu().getCurrentFragment()->Owner().Name(), "Crafting");
  EXPECT_EQ(ExampleInventory::HeldBlock, 1);

  // With two in the bag, the same tile shows their number and a press selects the block.
  PlayerData::get().playerItems.AddCraftable(7, 2);
  Menu().OnFragmentButton("Blocks");
  EXPECT_EQ(Tile("Trampoline").text->text, "2");
  Press("Trampoline");
  EXPECT_EQ(ExampleInventory::HeldBlock, 1281);
}

}  // namespace
