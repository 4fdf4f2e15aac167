// The crafting menu and the blueprint menu, in the whole game.
#include "crafting/crafting_manager.h"
#include "crafting/panels/crafting_craft_fragment.h"
#include "crafting/panels/crafting_recipes_fragment.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "framework/stats/stats_manager.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_manager.h"
#include "player/inventory/tickets_module.h"
#include "ports/soft_currency.h"
#include "ports/survival.h"
#include "quests/quest_manager.h"
#include "screens/pause/pause_state.h"
#include "screens/popups/toast_manager.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using States::PauseState;
using State = CraftingFragment::State;
using Dunmarl::ExampleInventory;

// These are resource ids, for AddResource and GetResourcesCount. Elastic has the same number as
// the recipe Cobweb below, but the two don't clash, because recipe ids go to GetCraftable,
// AddCraftable and GetCraftableCount instead.
constexpr int Coal = 0, Wood = 8, Elastic = 5000;
/// The recipes in tests/crafting/content/.
enum { Cobweb = 5000, Castle, OldBoot, NewBoot, ClosedBox, WaterPistol, PlanA = 5100 };

// Kept at file scope because no test creates the TestCastle that writes here, so a test has no
// object to ask. The list outlives a test, which is why the fixture empties it.
std::vector<std::string> calls;

// Logs the callbacks in the order in which they arrive. The count is read during the callback, so
// "made, has 1" also shows that the new item is already in the inventory when its own code runs.
struct TestCastle : engine::Component, ICustomCraftingItem {
  DESCRIBE(TestCastle, engine::Component)
  void OnCraftAction() override { calls.push_back(engine::Join("made, has ", Count())); }
  void OnUseAction(int id) override { calls.push_back(engine::Join("used ", id)); }
  static int Count() { return PlayerData::get().playerItems.GetCraftableCount(Castle); }
};
REGISTER_COMPONENT(TestCastle)

struct CraftingMenu : EngineTest {
  CraftingMenu() {
    // Must come before Start, so that the test recipes are in place when the game loads.
    engine::Resources::Mount(TestFolder + "/crafting/content");
    Start();
    calls.clear();
    // Adds the difference to ten, which may be negative: a player who starts with 2 gets 8 more.
    // The tests can then expect exact numbers, such as 7 left after a Cobweb that takes 3.
    Items().AddResource(Wood, 10 - Items().GetResourcesCount(Wood));
    // The held block is static, so a choice made by an earlier test would still be there. Some
    // tests compare with this 1 to see that the hand is unchanged.
    ExampleInventory::HeldBlock = 1;
  }
  static PlayerItems& Items() { return PlayerData::get().playerItems; }
  static Craftable& Recipe(int id) { return *Manager::Get<CraftingManager>().GetCraftable(id); }

  // The menu gets half a second to come up before its fragment is looked up. Find, TextAt and
  // Tiles go through `tab`, so a menu must be open before they are called.
  void Open(const std::string& panel = "Crafting") {
    States::OpenMenu(panel);
    Pass(0.5);
    tab = engine::FindFirst<CraftingFragment>();
  }
  // Reuses a tab that is already there, so a test can go from one recipe to another without
  // leaving the menu, as the weapons test does from Cobweb to WaterPistol.
  void Open(int recipe) {
    if (!tab) Open();
    tab->Open(Recipe(recipe));
  }
  // Sends the press through the game's command interface and then waits a moment, so that the
  // checks after it see the result.
  void Press(const std::string& name) {
    Do("press \"" + name + '"');
    Pass(0.1);
  }
  /// Clicks a button of the tab directly, so that it needn't be scrolled into view.
  void PressTile(const std::string& path) {
    Find(path).Get<engine::Button>()->Click();
    Pass(0.1);
  }
  // Throws with the path in the message, so that a renamed or missing object is named in the
  // test's failure instead of ending in a null dereference.
  engine::Object& Find(const std::string& path) const {
    engine::Object* found = tab->Owner().Find(path);
    if (!found) throw std::runtime_error("no " + path);
    return *found;
  }
  std::string TextAt(const std::string& path) const {
    return Find(path).GetInChildren<engine::Text>()->text;
  }
  /// Returns the names of the recipe tiles that are shown.
  std::vector<std::string> Tiles() const {
    std::vector<std::string> names;
    // The big picture on a recipe's page, gigantBlock, is a CraftItem too. Counting it would add
    // an entry that isn't in the list.
    for (const auto* tile : tab->Owner().GetAllInChildren<CraftItem>())
      if (tile->Owner().Name() != "gigantBlock") names.push_back(tile->Owner().Name());
    return names;
  }
  bool IsListed(const std::string& name) const { return std::ranges::count(Tiles(), name); }
  static CraftingRecipesFragment& Recipes() {
    return *engine::FindFirst<CraftingRecipesFragment>();
  }
  /// Resets the crafting settings to their defaults, except this one.
  void Set(const std::string& key, bool value) {
    // The module describes its own fields, and that description supplies their defaults. Values
    // from an earlier call of Set are therefore replaced, and just the given key differs.
    auto& module = Gameplay::ModelManager::Of<Common::Managers::CraftingSettings>();
    Common::Model::ModelDescription description("");
    module.FillModelDescription(description);
    settings = description.GetDefaultSettings();
    settings.SetBool(key, value);
    module.AssignSettings(settings);
  }

  // A member and not a local of Set, so the object passed to AssignSettings lives as long as the
  // fixture.
  Common::Model::Settings settings;
  engine::Ref<CraftingFragment> tab;
};

TEST_F(CraftingMenu, CraftsAnItemAndPutsItIntoTheHand) {
  Items().AddResource(Elastic, 2);
  Open(Cobweb);
  EXPECT_EQ(tab->state(), State::Crafting);
  EXPECT_EQ(TextAt("gigantBlock/count"), "0");
  Press("craftButton");
  EXPECT_EQ(TextAt("gigantBlock/count"), "1");
  // A Cobweb takes 3 of the 10 wood.
  EXPECT_EQ(Items().GetResourcesCount(Wood), 7);
  const auto wood = TextAt("craft/needed");
  // The owned number is wrapped in a colour tag and the needed one follows it. Checking the start
  // up to "7<" and the end "/3" leaves the closing tag open.
  EXPECT_TRUE(wood.starts_with("<color=#2E9E22>7<") && wood.ends_with("/3")) << wood;
  // Looks through the whole strip, so the test doesn't depend on the order of the resources.
  bool counted = false;
  for (const auto* text : tab->resourcesContainer->GetAllInChildren<engine::Text>())
    counted |= text->text == "x7";
  EXPECT_TRUE(counted) << "the resource strip must show the new count";

  Press("useButton");
  EXPECT_EQ(ExampleInventory::HeldBlock, Recipe(Cobweb).blockId);
  EXPECT_TRUE(States::IsPlaying());
}

// Starts without elastic, of which a Cobweb needs one. The first reward is handed out at once; the
// next has to wait, and from then on the craft button asks before it gives anything.
TEST_F(CraftingMenu, MissingResourcesAreOfferedAsAReward) {
  Open(Cobweb);
  Press("getResourcesButton");
  EXPECT_EQ(Items().GetResourcesCount(Elastic), 1);
  EXPECT_FALSE(Find("getResourcesButton").Active()) << "nothing is missing any more";
  Press("craftButton");
  EXPECT_EQ(Items().GetCraftableCount(Cobweb), 1);

  Press("craftButton");
  EXPECT_TRUE(Manager::Get<StateMachineManager>().IsCurrentStateA<PauseState>())
      << "the reward has a cooldown";
  // Moves the clock a minute ahead instead of waiting, which ends the cooldown. The same craft
  // button now opens a question, so the current state is no longer PauseState.
  engine::Clock::UseSteppedTime(engine::Clock::UtcNow() + 60);
  Press("craftButton");
  // An assertion that stops the test, because the next presses need the question to be open.
  ASSERT_FALSE(Manager::Get<StateMachineManager>().IsCurrentStateA<PauseState>());
  Press("returnButton");
  EXPECT_EQ(tab->state(), State::Crafting) << "back where the player was";
  EXPECT_EQ(Items().GetResourcesCount(Elastic), 0);
  Press("craftButton");
  Press("unlockButton");
  EXPECT_EQ(tab->state(), State::Crafting);
  // The number stands between the end of the opening colour tag and the start of the closing one,
  // hence the angle brackets. It must match the inventory after the reward.
  const auto wood = engine::Join(">", Items().GetResourcesCount(Wood), "<");
  EXPECT_TRUE(TextAt("craft/needed").find(wood) != std::string::npos) << TextAt("craft/needed");

  Set("crafting.resources.for.ad.enabled", false);
  Press("craftButton");
  Press("craftButton");
  EXPECT_TRUE(Manager::Get<StateMachineManager>().IsCurrentStateA<PauseState>()) << "a toast only";
  EXPECT_EQ(Items().GetCraftableCount(Cobweb), 2);
}

// A castle needs a Closed box, which is itself a craftable. Without one, the use button does
// nothing and the craft button leads to a question that returnButton declines, so neither callback
// may run.
TEST_F(CraftingMenu, AnItemsOwnCodeIsCalledWhenItIsCraftedAndUsed) {
  Open(Castle);
  Press("useButton");
  Press("craftButton");
  Press("returnButton");
  EXPECT_TRUE(calls.empty()) << "it was neither made nor used";
  Items().AddCraftable(ClosedBox, 1);
  Press("craftButton");
  Press("useButton");
  // 5001 is the id of Castle, one after Cobweb in the enum.
  EXPECT_EQ(calls, (std::vector<std::string>{"made, has 1", "used 5001"}));
}

// The first press makes the old boot and moves on to the page of the new one; the second makes
// that too and reaches the end of the chain. The list then shows the new boot in place of the old.
TEST_F(CraftingMenu, UpgradingAnItemShowsItsNextUpgrade) {
  Items().AddResource(Coal, 2);
  Open();
  Recipes().ChangeTab(1);
  Pass(0.2);
  EXPECT_TRUE(IsListed("Old boot") && IsListed("New boot"));
  tab->Open(Recipe(OldBoot));
  Press("upgradeButton");
  EXPECT_EQ(tab->state(), State::Crafting);
  EXPECT_EQ(TextAt("craft/title"), "New boot");
  Press("upgradeButton");
  EXPECT_EQ(tab->state(), State::FullyUpgraded);
  EXPECT_EQ(Items().GetCraftableCount(NewBoot), 1);
  Press("fully-upgraded/returnButton");
  EXPECT_TRUE(!IsListed("Old boot") && IsListed("New boot"));
  tab->Open(Recipe(NewBoot));
  EXPECT_EQ(tab->state(), State::FullyUpgraded) << "although there is no coal for another one";
}

TEST_F(CraftingMenu, ALockedRecipeShowsTheQuestsThatUnlockIt) {
  Open();
  Recipes().ChangeTab(1);
  Pass(0.2);
  const auto& first = *Manager::Get<QuestManager>().GetQuestId(0);
  // The lock shows the progress of the first quest, with no steps done yet.
  EXPECT_EQ(TextAt("Closed box/lock"), engine::Join("0/", first.stepsNeeded));
  PressTile("Closed box");
  EXPECT_EQ(tab->state(), State::Requirements);
  EXPECT_EQ(Find("requirements/quests").ChildCount(), 2);
  Press("requirements/unlockButton");
  EXPECT_EQ(tab->state(), State::Crafting);
  Press("craft/returnButton");
  EXPECT_FALSE(Find("Closed box/lock").Active());
}

TEST_F(CraftingMenu, ClickingAMissingBlockOpensItsRecipe) {
  Open("Blocks");
  auto& menu = Manager::Get<StateMachineManager>().GetStateInstance<PauseState>();
  menu.ChangeForCrafting(std::uint16_t(Recipe(Cobweb).blockId));
  // Looked up again because ChangeForCrafting brings up the crafting panel after Open has already
  // searched for a fragment.
  tab = engine::FindFirst<CraftingFragment>();
  EXPECT_EQ(TextAt("craft/title"), Recipe(Cobweb).Title());
  Press("craft/returnButton");
  // Covers the menu with a question, which leftButton closes. The menu is thereby entered a second
  // time, and must now show the list and not the clicked block's recipe.
  Do("ask Well? Yes");
  Pass(0.1);
  Press("leftButton");
  EXPECT_EQ(tab->state(), State::Recipes) << "the clicked block opens its recipe only once";
}

// The first press comes when no Cobweb is owned, the second when one is owned but has no block.
// Neither may change the hand or close the menu.
TEST_F(CraftingMenu, UsingAnItemWithoutABlockKeepsTheHeldBlock) {
  Open(Cobweb);
  Press("useButton");
  Items().AddCraftable(Cobweb, 1);
  Recipe(Cobweb).blockId = -1;  // like a creature, which can't be held
  Press("useButton");
  EXPECT_EQ(ExampleInventory::HeldBlock, 1);
  EXPECT_FALSE(States::IsPlaying());
}

TEST_F(CraftingMenu, WeaponsCanOnlyBeEquippedAtNightAndBlocksPlacedByDay) {
  // Creating this object is enough for the game to use it; the test passes it to nothing. The two
  // fields let the test switch between day and night and see which weapon was equipped, with 0 for
  // none.
  struct Night : Survival {
    bool night = false;
    int equipped = 0;
    bool nightActivated() override { return night; }
    bool CanOwnMoreThanOne(int) override { return false; }
    void EquipWeaponWithId(int weapon) override { equipped = weapon; }
  } survival;
  const Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
  Items().AddCraftable(Cobweb, 1);
  survival.night = true;
  Open(Cobweb);
  Press("useButton");
  EXPECT_EQ(ExampleInventory::HeldBlock, 1);
  EXPECT_TRUE(toast.showing()) << "the player is told why";
  survival.night = false;
  Open(WaterPistol);
  // The second press must make nothing, because CanOwnMoreThanOne returns false.
  Press("craftButton");
  Press("craftButton");
  EXPECT_EQ(Items().GetCraftableCount(WaterPistol), 1) << "one is enough";
  Press("useButton");
  EXPECT_EQ(survival.equipped, 0);
  survival.night = true;
  Press("useButton");
  EXPECT_EQ(survival.equipped, 3);
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(CraftingMenu, EveryRecipeIsListedInItsCategory) {
  Open();
  std::size_t listed = 0;
  // Adds up the tiles of each tab and compares the sum with the number of recipes. A recipe left
  // out of its tab would make the sum too small, one listed twice too large.
  for (std::size_t i = 0; i < Recipes().craftingTabs.size(); ++i) {
    Recipes().ChangeTab(i);
    Pass(1);
    listed += Tiles().size();
  }
  std::size_t recipes = 0;
  // Blueprints are left out because they have a menu of their own, "Plans".
  for (const Craftable* recipe : Manager::Get<CraftingManager>().GetCraftableList())
    recipes += recipe->recipeCategory != Craftable::RecipeCategory::BLUEPRINT;
  EXPECT_EQ(listed, recipes);
  const auto last = Recipes().currentCategory();
  tab->Close();
  Pass(0.1);
  Open();
  EXPECT_EQ(Recipes().currentCategory(), last);
  // Without categories a single list holds what the tabs held together. The tab is already open,
  // so it has to be told to update.
  Set("crafting.categories.enabled", false);
  tab->UpdateFragment();
  Pass(1);
  EXPECT_EQ(Tiles().size(), recipes);
}

TEST_F(CraftingMenu, WeaponsAreListedFirst) {
  Open();
  Pass(0.5);
  const auto names = Tiles();
  // Compares positions in the list: the earlier iterator is the smaller one.
  EXPECT_LT(std::ranges::find(names, "Water pistol"), std::ranges::find(names, "Old boot"));
}

// Plan E takes 5 of the 7 tickets, which leaves 2, too few for Plan D. Its purchase then offers
// more tickets, and the question comes back once they are added.
TEST_F(CraftingMenu, BlueprintsAreUnlockedWithTickets) {
  auto& tickets = Manager::Get<TicketsManager>();
  tickets.AddTickets(7 - tickets.ownedTickets());
  SoftCurrency::get().OnSoftCurrencyChange(1000);  // the price of more tickets
  Open("Plans");
  auto locked = [this](const std::string& plan) { return Find(plan).Get<CraftItem>()->Locked(); };
  std::string closed;
  // Writes one sign for each tile, so "+++--" means that plans A to C are open and D and E are
  // closed. Further tiles may follow.
  for (const auto* tile : tab->Owner().GetAllInChildren<CraftItem>())
    closed += tile->Locked() ? '-' : '+';
  EXPECT_TRUE(closed.starts_with("+++--")) << closed;
  EXPECT_FALSE(Find("Plan E").Get<engine::Button>()->Usable());
  EXPECT_TRUE(TextAt("Plan D/needed").ends_with("/3")) << "a closed plan shows what it will take";
  PressTile("Plan E/buy");
  Press("leftButton");
  EXPECT_TRUE(locked("Plan E"));
  PressTile("Plan E/buy");
  Press("rightButton");
  EXPECT_FALSE(locked("Plan E"));
  EXPECT_EQ(tickets.ownedTickets(), 2);
  EXPECT_EQ(TextAt("owned"), "2");
  PressTile("Plan D/buy");
  Press("unlockButton");
  const int more = Gameplay::ModelManager::Of<Common::Managers::TicketsModule>().GetTicketsForAd();
  EXPECT_EQ(tickets.ownedTickets(), 2 + more) << "tickets are offered if the player has too few";
  Press("leftButton");  // cancels the question, which is open again
  Pass(1);              // the ticket display counts up
  EXPECT_EQ(TextAt("owned"), std::to_string(2 + more));
  PressTile("Plan E");
  EXPECT_EQ(TextAt("craft/title"), "Plan E");
  Press("craftButton");
  EXPECT_EQ(Items().GetCraftableCount(PlanA + 4), 1);
}

TEST_F(CraftingMenu, ABlueprintsPageShowsTheWaitForFreeResources) {
  Open("Plans");
  // Takes away the wood by adding its negative count, then opens the page again so that it is
  // drawn for the new state.
  auto showWithoutWood = [this] {
    Items().AddResource(Wood, -Items().GetResourcesCount(Wood));
    tab->Open(Recipe(PlanA));
    Pass(0.1);
  };
  showWithoutWood();
  Press("craftButton");
  Press("unlockButton");
  EXPECT_GT(Items().GetResourcesCount(Wood), 0);
  showWithoutWood();
  // The cooldown began with the reward a fraction of a second ago, so the display still shows the
  // full minute.
  EXPECT_EQ(TextAt("getResourcesButton/wait"), "60");
}

// Here Locked() stands for a plan that tickets can open. With 2 quests needed it is false and the
// page offers no unlock button; with 0 the plan is for sale again and Locked() is true.
TEST_F(CraftingMenu, BlueprintsLockedByQuestsAreNotForSale) {
  Craftable& plan = Recipe(PlanA + 4);
  // Changes the game's own recipe through the reference, so the menu has to be opened afresh in
  // each round to show it.
  plan.connectedWorldID = "elsewhere";
  for (int quests : {2, 0}) {
    plan.worldQuestNeeded = quests;
    Open("Plans");
    EXPECT_EQ(Find("Plan E").Get<CraftItem>()->Locked(), quests == 0);
    if (quests > 0) {
      tab->Open(plan);
      EXPECT_FALSE(Find("requirements/unlockButton").Active());
    }
    States::ReturnToPlay();
    Pass(0.5);
  }
}

}  // namespace
