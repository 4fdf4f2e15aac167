// Tests of the screens on which the player chooses, creates, renames, deletes and buys worlds.
#include <filesystem>
#include <fstream>
#include <random>

#include "crafting/crafting_manager.h"
#include "economy/product_model.h"
#include "engine/core/scene.h"
#include "mobs/spawning/inhabitants.h"
#include "player/inventory/player_data.h"
#include "ports/soft_currency.h"
#include "ports/world_server.h"
#include "tests/full_disk.h"
#include "tests/worlds/play.h"
#include "voxel/terrain/landscape.h"
#include "worlds/screens/choose_world_state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/shop/worlds_fragment.h"
#include "worlds/storage/player_worlds.h"
#include "worlds/storage/world_package.h"

namespace {
using namespace Play;
// The id of the world that a WorldScreens test finds loaded when it starts.
const std::string Base = SavedWorldManager::BASE_WORLD_ID;

// Returns the name of the screen that is shown 0.3 seconds after the press. If no such button can
// be pressed, Do throws std::runtime_error before any time passes; several tests use this to show
// that a button is hidden.
std::string Press(const std::string& button) {
  Do("press \"" + button + "\"");
  Pass(0.3);
  return Do("screen");
}
void OpenList() {
  Manager::Get<StateMachineManager>().PushState<States::ChooseWorldState>();
  Pass(0.6);
}
/// Types the name of a new world on the name screen, and waits until the player has entered it.
void Create(const std::string& name) {
  Do("type \"" + name + "\"");
  Do("hold Enter 0.1");
  WaitForWorld();
  EXPECT_EQ(Do("world"), name);
}
// Leaves a block in a fixed cell, by which MarkHere later tells whether the world's blocks were
// saved, lost or mixed up with another's. Both go to the same place first, so that the cell is
// close to the player.
void Mark(int block) {
  Do("go 0 80 0");
  Put(2, 75, 0, block);
}
// Returns 0 if the cell is empty, as in a world that was left unsaved.
int MarkHere() {
  Do("go 0 80 0");
  return Cell(2, 75, 0);
}

struct WorldScreens : GameTest {};

// Three worlds get the marks 5, 1 and 7. Meadow is left through the refusing button and so loses
// its 1. Beach is left through the accepting one, and must still have its 7 at the end, under its
// new name.
TEST_F(WorldScreens, WorldsCanBeCreatedSavedRenamedAndDeleted) {
  const std::string first = Do("world");
  Mark(5);
  OpenList();
  EXPECT_EQ(Press("new"), "States.SaveWorldCheckState");
  EXPECT_EQ(Press("acceptButton"), "States.WorldNameSelectState");
  Create("Meadow");
  Mark(1);
  OpenList();
  Press("new");
  Press("refuseButton");  // leaves the meadow unsaved
  Create("Beach");
  Mark(7);

  OpenList();
  Press("Meadow");
  Press("playButton");
  Press("acceptButton");
  WaitForWorld();
  EXPECT_EQ(Do("world"), "Meadow");
  EXPECT_EQ(MarkHere(), 0);

  OpenList();
  Press("Beach");
  EXPECT_EQ(Press("renameButton"), "States.WorldNameSelectState");
  // When renaming, the name screen starts with the old name, and typing appends to it: "Beach"
  // becomes "Beach by night".
  Do("type \" by night\"");
  Do("hold Enter 0.1");
  Pass(0.3);
  EXPECT_EQ(Do("worlds"), "Meadow, Beach by night, " + first);
  Press(first);
  Press("deleteButton");
  EXPECT_EQ(Press("refuseButton"), "States.ChooseWorldState");
  Press("deleteButton");
  EXPECT_EQ(Press("acceptButton"), "States.ChooseWorldState");
  EXPECT_EQ(Do("worlds"), "Meadow, Beach by night");

  Press("Beach by night");
  Press("playButton");
  Press("acceptButton");
  WaitForWorld();
  EXPECT_EQ(MarkHere(), 7);
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

TEST_F(WorldScreens, LandscapesHaveChineseNames) {
  // In UTF-8 the first byte of a Chinese character has its highest bit set, and an ASCII letter
  // hasn't: 0xE4 & 0x80 is 128, but 'S', 0x53, gives 0.
  for (const auto& land : Dunmarl::Landscape::All())
    EXPECT_GT(land.title[0] & 0x80, 0) << land.title << " is English";
}

TEST_F(WorldScreens, BlocksOfADeletedWorldDontAppearInTheNextOne) {
  Mark(5);
  Worlds().DeleteWorld(Base);
  OpenList();
  EXPECT_EQ(Do("world"), "none");
  EXPECT_EQ(Press("new"), "States.WorldNameSelectState") << "there is nothing to save";
  Create("Meadow");
  EXPECT_EQ(MarkHere(), 0);

  Do("world delete Meadow");
  OpenList();
  EXPECT_EQ(Press("returnButton"), "States.TitleState") << "no way leads back into it";
  auto& screens = Manager::Get<StateMachineManager>();
  // If the gameplay state were still on the stack, this would uncover it.
  screens.PopState();
  Pass(0.1);
  EXPECT_EQ(Do("screen"), "States.TitleState") << "nothing was left below it";
}

TEST_F(WorldScreens, TheCurrentWorldCantBeDeletedAndTheEnterKeyDeletesNoWorld) {
  const std::string first = Do("world");
  Worlds().AddNewUserWorld("Other");
  OpenList();
  EXPECT_THROW(Press("deleteButton"), std::runtime_error) << "it is hidden";
  Press("Other");
  EXPECT_EQ(Press("deleteButton"), "States.SaveWorldCheckState");
  // Enter must not confirm the question. Both worlds are still there afterwards, and the question
  // is still open, since acceptButton can then be pressed.
  Do("hold Enter 0.1");
  Pass(0.5);
  EXPECT_EQ(Worlds().worlds().size(), 2u);
  Press("acceptButton");
  EXPECT_EQ(Do("worlds"), first);
  EXPECT_THROW(Press("deleteButton"), std::runtime_error) << "it is hidden";
}

TEST_F(WorldScreens, ArrowKeysScrollTheSelectedCardIntoView) {
  // With the loaded world these make twelve cards, at the indices 0 to 11. The selection starts on
  // the loaded one, at 11, so the first press of Left reaches 10.
  for (int i = 0; i < 11; ++i) Worlds().AddNewUserWorld(engine::Join("World ", i));
  OpenList();
  const auto worlds = Worlds().GetAllWorlds();  // the current one is last
  auto expectInView = [&](int index, const char* key) {
    Do(engine::Join("hold ", key, " 0.1"));
    Pass(0.3);
    const engine::Object& card = *engine::FindObject(worlds[index]->name);
    const engine::Rect at = card.Get<engine::Area>()->OnScreen(),
                       list = card.Parent()->Parent()->Get<engine::Area>()->OnScreen();
    EXPECT_TRUE(at.min.y > list.min.y - 1 && at.max.y < list.max.y + 1) << index << key;
  };
  for (int index = 10; index >= 0; --index) expectInView(index, "Left");
  for (int index = 1; index <= 11; ++index) expectInView(index, "Right");
}

TEST_F(WorldScreens, NoWorldIsCreatedOnAFullDisk) {
  OpenList();
  Press("new");
  Press("acceptButton");
  {
    // The disk stays full until the end of this block. The press of createButton after it must
    // succeed on the same name screen.
    FullDisk full;
    for (int attempt = 0; attempt < 2; ++attempt) {
      EXPECT_EQ(Press("createButton"), "States.GenericPopupState");
      EXPECT_EQ(Press("rightButton"), "States.WorldNameSelectState");
    }
  }
  EXPECT_EQ(Worlds().worlds().size(), 1u);
  Press("createButton");
  WaitForWorld();
  EXPECT_EQ(Worlds().worlds().size(), 2u);
}

TEST_F(WorldScreens, WorldsKeepTheirOwnBlocksAfterRandomButtonPresses) {
  // The seed is fixed, and the standard prescribes the numbers of std::mt19937, so a failing run
  // can be repeated. The remainder below keeps this so, while the standard distributions may
  // differ between libraries.
  std::mt19937 random(7);
  std::map<std::string, int> marks;
  int visits = 0;
  for (int i = 0; i < 600; ++i) {
    if (States::IsPlaying()) {
      // try_emplace keeps the mark of a world that was visited before: one first entered at i = 40
      // gets 2040, and still has it on a visit at i = 90. As i differs, no two worlds share a
      // mark.
      const int mark =
          marks.try_emplace(Worlds().GetLoadedWorld()->uniqueId, 2000 + i).first->second;
      // An empty cell is allowed, since a random press may have left the world unsaved. The mark
      // of another world isn't.
      const int found = MarkHere();
      EXPECT_TRUE(found == 0 || found == mark) << "from another world, after " << i << " presses";
      Mark(mark);
      OpenList();
      ++visits;
    }
    std::vector<std::string> buttons{"new",          "playButton",   "deleteButton", "renameButton",
                                     "returnButton", "acceptButton", "refuseButton", "createButton",
                                     "startButton",  "watchAdButton"};
    for (const auto& world : Worlds().worlds()) buttons.push_back(world->name);
    try {
      Press(buttons[random() % buttons.size()]);
    } catch (const std::runtime_error&) {  // there is no such button on this screen
      // Press threw before it could wait, so some time passes here, in which a world can go on
      // loading.
      Pass(0.1);
    }
  }
  // Without these two checks the test would pass even if the presses hardly ever led into a world.
  EXPECT_GT(visits, 20);
  EXPECT_GT(marks.size(), 3u);
  EXPECT_EQ(log.find("exception"), std::string::npos) << log;
}

TEST_F(WorldScreens, TheTitleOpensTheListOfWorldsForAReturningPlayer) {
  Worlds().OnReturnToTitleScreen();
  Pass(0.3);
  EXPECT_EQ(Press("startButton"), "States.ChooseWorldState");
  EXPECT_EQ(Press("returnButton"), "States.TitleState");
  Press("startButton");
  Do("hold Enter 0.1");
  WaitForWorld();
  EXPECT_EQ(Worlds().GetLoadedWorld()->uniqueId, Base);
}

TEST_F(WorldScreens, APolicyCanBeAcceptedOnlyAfterItsCheckboxIsTicked) {
  auto policy = std::make_shared<States::PolicyPopupStateStartParameter>();
  policy->popupData.showCheckbox = true;
  Manager::Get<StateMachineManager>().PushState(*engine::Type::Find("States.PolicyPopupState"),
                                                policy);
  Pass(0.3);
  EXPECT_THROW(Press("leftButton"), std::runtime_error) << "there is no page to read";
  EXPECT_THROW(Press("rightButton"), std::runtime_error);
  Press("checkbox");
  EXPECT_EQ(Press("rightButton"), "States.GameplayState");
}

/// Replaces the program xdg-open, which opens links, by one that records them.
class Desktop {
 public:
  // Puts the folder in front of PATH, so that this xdg-open is found first and other programs are
  // still found. The members are initialised before this body runs, so path_ holds the unchanged
  // PATH.
  Desktop() {
    namespace fs = std::filesystem;
    fs::create_directories(folder_);
    // A path is streamed in double quotes, which the shell accepts as part of the file name. The
    // temporary stream closes the script at the end of the statement, before anything can run it.
    std::ofstream(folder_ / "xdg-open")
        << "#!/bin/sh\nprintf '%s' \"$1\" > " << folder_ << "/opened\n";
    fs::permissions(folder_ / "xdg-open", fs::perms::owner_all);
    setenv("PATH", (folder_.string() + ":" + path_).c_str(), true);
  }
  ~Desktop() {
    setenv("PATH", path_.c_str(), true);
    std::filesystem::remove_all(folder_);
  }
  // The script runs in a process of its own, so this looks up to 500 times, 10 ms apart, for about
  // five seconds. An earlier or half-written link doesn't match, and the file is read again. The
  // same link opened twice in a row can't be told from one opening.
  void ExpectOpens(const std::string& link) const {
    std::string opened;
    for (int i = 0; i < 500 && opened != link; ++i) {
      usleep(10'000);
      std::getline(std::ifstream(folder_ / "opened"), opened);
    }
    EXPECT_EQ(opened, link);
  }

 private:
  const std::filesystem::path folder_ = FreshFolder();
  const std::string path_ = std::getenv("PATH");
};

TEST_F(EngineTest, OnlyWebLinksAreOpenedInTheBrowser) {
  Desktop desktop;
  // The link holds characters that a shell would act on. It must reach the program as one
  // unchanged argument.
  const std::string page = "https://example.org/rules?a=1&b=$(touch x);'";
  EXPECT_TRUE(engine::Device::OpenLink(page));
  desktop.ExpectOpens(page);
  for (const char* other : {"file:///etc/passwd", "mailto:a@b", "--help", ""})
    EXPECT_FALSE(engine::Device::OpenLink(other)) << other;
}

/// The file setting/contact.json of these tests sets the mail address and the privacy page.
TEST_F(WorldScreens, TheTitleOpensThePrivacyPageAndTheSupportMail) {
  Desktop desktop;
  Worlds().OnReturnToTitleScreen();
  Pass(0.3);
  Press("privacyButton");
  desktop.ExpectOpens("https://example.org/privacy");
  EXPECT_EQ(Press("supportButton"), "States.SupportState");
  EXPECT_EQ(Press("sendButton"), "States.SupportState") << "nothing is written yet";
  Press("yourMessage");
  Do("type \"50 % more cats & dogs?\"");
  EXPECT_EQ(Press("sendButton"), "States.TitleState");
  // Space, %, & and ? are escaped. An unescaped & would end the body and begin another field of
  // the mail.
  desktop.ExpectOpens("mailto:makers@example.org?subject=" + engine::Device::ApplicationName() +
                      "%20" + engine::Device::ApplicationVersion() +
                      "&body=50%20%25%20more%20cats%20%26%20dogs%3F");
}

/// Runs `play` in a process of its own, since an edition can't be unmounted. `play` starts at the
/// title screen, and returns whether its checks passed.
void PlayEdition(const std::string& edition, bool (*play)()) {
  // In this style the child starts the test program anew and runs the test up to EXPECT_EXIT, so
  // the edition is mounted in a fresh process.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  auto run = [&edition, play] {
    const std::string folder = FreshFolder();
    engine::Clock::UseSteppedTime();
    engine::Device::SetDataFolder(folder);
    engine::Resources::MountContent();
    engine::Resources::Mount(engine::Device::GameFolder() + "/editions/" + edition);
    bool good = engine::Store::Open();
    engine::Scenes::LoadNow("Boot");
    Pass(3.5);
    good &= play();
    engine::Store::Close();
    std::filesystem::remove_all(folder);
    // _Exit skips destructors and exit handlers, so the store is closed and the folder removed
    // before it. The exit code is all that the test judges: a failed EXPECT inside `play` wouldn't
    // count, so `play` combines its checks into a bool.
    std::_Exit(good ? 0 : 1);
  };
  EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST(WorldShop, ThePlayerBuysAWorldAndEntersIt) {
  PlayEdition("world-shop", [] {
    bool good = Press("startButton") == "States.WorldShopState";
    good &= Press("shop.islands") == "States.GenericPopupState";
    Press("rightButton");
    WaitForWorld();
    good &= Do("world") == "珊瑚群岛" && Dunmarl::Engine::WorldSeed() == 4711;
    good &= SoftCurrency::get().GetSoftCurrency() == 600;
    const std::string report = Manager::Get<Common::Managers::StatsManager>().DequeueToJSON();
    good &= report.find("worldBought") != report.npos && report.find("shop.islands") != report.npos;
    good &= SoftCurrency::get().BlockCost(415) == 120 && SoftCurrency::get().BlockCost(1) == 0;
    return good;
  });
}

struct ShopEntries : StoreTest {
  ShopEntries() { StartGame("world-shop"); }
  // Replaces the shop's catalogue by these worlds, given as the text of a JSON array. MY_WORLDS
  // and FEATURED aren't among its filters.
  static void Offer(const std::string& worlds) {
    ZantheCraftModelDownloader::get().ParseMain(
        R"({"iaps": [], "tags": [], "quests": {}, "cost": {"blocks": [], "clothes": []},
            "filters": [{"id": "ALL", "enabled": 1}, {"id": "NEWEST", "tag": "new", "enabled": 1}],
            "worlds": )" +
        worlds + "}");
  }
};

TEST_F(ShopEntries, AreAllTranslated) {
  for (const DownloadWorld& world : Manager::Get<ShopWorlds>().All()) {
    EXPECT_NE(world.Title(), world.display_name);
    EXPECT_NE(world.Description(), world.text);
  }
}

TEST_F(ShopEntries, TheEntryMarkedAsStartingWorldConfiguresTheFirstWorld) {
  // The mark starting_world carries the entry's settings over to Base, though the entry's id is
  // "any".
  Offer(R"([{"id": "any", "starting_world": 1, "landscape": "flat", "start_pos": "5,70,-9",
             "start_rot": 90, "animals": [{"name": "Cat"}], "terrain_generator_file": "dunes",
             "price": 3, "timestamp": "12", "sort_order": 4}])");
  const WorldData& world = Worlds().GetCurrentWorld();
  EXPECT_EQ(world.name, "世界") << "the default title";
  EXPECT_EQ(std::tuple(world.terrainName, world.cost, world.serverTime, world.sortOrder),
            std::tuple("dunes", 3, 12, 4));
  Enter(Base, false);
  EXPECT_EQ(Do("object Player position"), "5 70 -9");
  EXPECT_NEAR(engine::FindTagged("Player")->Angles().y, 90, 0.1);
  EXPECT_EQ(Inhabitant::All().at(0).habits.name, "Cat");
  Offer(R"([{"id": "any", "starting_world": 1, "landscape": "snow"}])");
  EXPECT_EQ(world.landscape, "flat") << "a world that was entered keeps its land";
}

TEST_F(ShopEntries, ARecipeOfTwoWorldsIsUnlockedInEither) {
  constexpr int PirateShip = 23;
  Offer(R"([{"id": "pellmor.world1", "recepies": [{"id": 23, "quest_needed": 2}]},
            {"id": "other", "recepies": [{"id": 23, "quest_needed": 1}]}])");
  auto connectedTo = [&] {
    return Manager::Get<CraftingManager>().GetCraftable(PirateShip)->connectedWorldID;
  };
  Enter(Base, false);
  EXPECT_EQ(connectedTo(), "pellmor.world1") << "the world around the player";
  Quest wish;
  wish.world = "other";
  // Completes one quest of "other", which needs just one, while "pellmor.world1" needs two. The
  // callback then makes the manager choose the recipe's world again.
  PlayerData::get().playerQuests.SetWorldQuestProgress(wish, wish.stepsNeeded);
  static_cast<Common::Managers::IGameCallbacksListener&>(Manager::Get<CraftingManager>())
      .OnGameplayStarted();
  EXPECT_EQ(connectedTo(), "other") << "the world whose quests have unlocked it";
}

TEST_F(ShopEntries, EachFilterSelectsAndSortsTheWorlds) {
  Offer(R"([{"id": "a", "timestamp": "1"},
            {"id": "b", "timestamp": "2", "tags": "popular", "price": 5},
            {"id": "c", "timestamp": "3", "tags": "popular", "price": 9},
            {"id": "d", "timestamp": "4", "tags": "new"},
            {"id": "e", "timestamp": "5", "tags": "new"},
            {"id": "f", "timestamp": "6"}])");
  PlayerWorlds::OnWorldBought("e");
  Pass(2);
  PlayerWorlds::OnWorldBought("a");
  // FEATURED expects c, the dearer of the popular worlds, then the new d and e, then a, b and f in
  // the order of the catalogue. MY_WORLDS begins with a, which was bought last.
  for (auto [filter, order] : {std::pair("ALL", "abcdef"),
                               {"NEWEST", "de"},
                               {"MY_WORLDS", "ae"},
                               {"MY WORLDS", "ae"},
                               {"FEATURED", "cdeabf"}}) {
    std::string ids;
    for (const auto& world : States::WorldsFragment::Sort(filter)) ids += world.id;
    EXPECT_EQ(ids, order) << filter;
  }
}

TEST_F(ShopEntries, OnlyTheShopInTheMenuAsksWhetherToSaveTheWorld) {
  for (const char* id : {"shop.flat", "shop.snow"}) PlayerWorlds::OnWorldBought(id);
  Enter(Base, false);
  Mark(5);
  // From here a world is entered at once, and Base is saved silently; the mark 5 at the end proves
  // it.
  States::OpenWorlds();
  Pass(0.3);
  Press("MY_WORLDS");
  Press("shop.flat");
  WaitForWorld();
  EXPECT_EQ(Worlds().GetLoadedWorld()->uniqueId, "shop.flat");
  States::OpenMenu("Shop");
  Pass(0.3);
  EXPECT_EQ(Press(Base), "States.SaveWorldCheckState");
  EXPECT_THROW(Press("panel/returnButton"), std::runtime_error);
  Press("acceptButton");
  WaitForWorld();
  EXPECT_EQ(MarkHere(), 5) << "it was saved without a question";
}

/// A server that fails at the first request, sends damaged data at the second, doesn't answer the
/// third, and sends a world at the fourth.
struct PoorServer : WorldServer {
  void Fetch(const std::string& location, const Request& request) override {
    good &= location == "packages/castle-world";
    request.progress(0.5f);
    // The third request gets progress but no result, so the shop has to give up waiting by itself.
    if (++requests == 1) request.done({});
    if (requests == 2) request.done("rubbish");
    if (requests == 4)
      request.done(WorldPackage::Zip({{"seed", "99"}, {"animals", R"([{"name": "Cat"}])"}}));
  }
  int requests = 0;
  bool good = true;
};

TEST(WorldShop, DownloadsAWorldAndChargesForItOnce) {
  PlayEdition("world-shop", [] {
    PoorServer server;
    Press("startButton");
    Press("shop.castle");
    Press("rightButton");
    // One wait for each failing request; the third is longer, as that request gets no answer. The
    // money stays at 300 from the first failure until the world is entered, so no retry charges
    // again.
    for (int wait : {1, 1, 35}) {
      Pass(wait);
      server.good &= Do("screen") == "States.GenericPopupTitleState" &&
                     !Worlds().GetWorldById("shop.castle") &&
                     SoftCurrency::get().GetSoftCurrency() == 300;
      Press("rightButton");
    }
    WaitForWorld();
    return server.good && server.requests == 4 && SoftCurrency::get().GetSoftCurrency() == 300 &&
           Do("world") == "空着的王座" && Dunmarl::Engine::WorldSeed() == 99 &&
           Inhabitant::All().at(0).habits.name == "Cat";
  });
}

TEST(WorldShop, TheGroundOfTheCastleHasNoHoles) {
  PlayEdition("world-shop", [] {
    Press("startButton");
    Press("shop.castle");
    Press("rightButton");
    WaitForWorld();
    Press("applyButton");  // the clothes, and then the pet
    Press("applyButton");
    int holes = 0;
    // Looks at one layer of 33 by 47 cells, at height 15, and counts the empty ones.
    for (int x = -16; x <= 16; ++x)
      for (int z = -6; z <= 40; ++z) holes += Cell(x, 15, z) == 0;
    return Do("world") == "空着的王座" && holes == 0;
  });
}

TEST(Journey, TheJourneyEditionLeadsThroughAllWorldsAndBackToTheFirst) {
  PlayEdition("journey", [] {
    bool good = true;
    Press("startButton");
    // The first world stands at the end once more, as OpenWorlds leads from the last world back to
    // it without a button.
    for (const char* land : {"青翠的山丘", "贝壳群岛", "寂静的沙漠", "冬日山谷", "青翠的山丘"}) {
      WaitForWorld();
      good &= Do("world") == land;
      States::OpenWorlds();
    }
    return good;
  });
}

}  // namespace
