// Presses random keys and buttons in each edition of the game, while the checks of
// src/play/checks.cpp must hold. The environment variable TEST_SEED changes the presses. A failure
// prints the walkthrough script that repeats it.
#include <filesystem>

#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/walkthrough/walkthrough.h"
#include "framework/game_setup.h"
#include "tests/worlds/play.h"

namespace {

/// A starting point for the random presses, which would reach few situations by themselves.
struct Situation {
  std::string edition, name, script;
};
const std::vector<Situation> Situations = {
    {"", "Car", "drive vehicles/Car/Car\n"},
    {"", "Boat", "go 6 14.6 91\nwait 1\ndrive vehicles/MotorBoat/MotorBoat\n"},
    {"", "MonsterDen", "daytime 0.93\nput -17 16 78 630\nwait 5\n"},
    {"", "UnsavedLand",
     "world new Here flat\nworld enter Here\nwait 1\ntry skip\nwait 1\n"
     "dig 3 12 -2 5 4 5\nplace 5 12.6 0 vehicles/Car/Car\n"      // a car in a cave
     "have Piano 3\nheld 415\nhold MouseRight 0.1\nfumble 10\n"  // crafted blocks
     "world new There flat\nworld leave There\nwait 4\nworld leave Here\nwait 6\n"},
    {"army", "Night", "daytime 0.914\nwait 6\n"},
    {"pirates", "SheepOnDeck", "creature Sheep -14 14 67\nwait 2\n"},
    {"pirates", "Ship", "go -14 14.5 66\nwait 1\nhold E 0.1\nhold W 2\n"},
    {"monster-nights", "Bow", "daytime 0.914\nwait 6\narm 2\n"},
    {"wardrobe", "World", "hold Escape 0.1\nwait 1\ntry skip\nwait 1\n"},
    {"world-shop", "World",
     "click 406 371\nwait 4\npress applyButton\nwait 1\npress applyButton\nwait 1\ntry skip\n"},
};

/// Returns the start of each edition, and the situations from above.
std::vector<Situation> AllSituations() {
  std::vector<Situation> all{{"", "Start", ""}};
  for (const auto& folder :
       std::filesystem::directory_iterator(engine::Device::GameFolder() + "/editions"))
    all.push_back({folder.path().filename(), "Start", ""});
  all.insert(all.end(), Situations.begin(), Situations.end());
  return all;
}

/// The walkthrough commands that get a new player past the first screens of any edition.
const std::string Start =
    "size 1280 720\n"
    "wait for screen is States.TitleState\n"
    "remember hasShownMultiPageTutorial 1\n"
    "remember guides.firstSteps 2\n"
    "remember nights.explained 1\n"
    "press startButton\n"
    "wait 4\n"
    "try press eastButton\n"
    "wait 1\n"
    "try press applyButton\n"
    "wait 1\n"
    "try press applyButton\n"
    "try skip\n"
    "wait 1\n";

struct FumbleTest : Play::StoreTest, testing::WithParamInterface<Situation> {};

TEST_P(FumbleTest, NoCheckFailsDuringRandomPresses) {
  const auto& [edition, name, script] = GetParam();
  engine::Resources::MountContent();
  for (const auto& folder : EditionFolders(edition)) engine::Resources::Mount(folder);
  engine::Scenes::LoadNow("Boot");
  const char* seed = std::getenv("TEST_SEED");
  const std::string all =
      engine::Join("seed ", seed ? seed : "1", '\n', Start, script, "fumble 60\n");
  EXPECT_TRUE(engine::Walk(all, "script"))
      << "walkthrough --edition \"" << edition << "\", with this script:\n"
      << all;
}
INSTANTIATE_TEST_SUITE_P(, FumbleTest, testing::ValuesIn(AllSituations()), [](const auto& test) {
  std::string name =
      (test.param.edition.empty() ? "main" : test.param.edition) + "_" + test.param.name;
  std::ranges::replace(name, '-', '_');
  return name;
});

}  // namespace
