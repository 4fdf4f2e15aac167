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
  int seconds = 45;  // of play
};
/// Flat land, with its grass at a height of 15.5. The situations dig into it.
const std::string FlatLand = "world new Here flat\nworld enter Here\nwait 1\ntry skip\nwait 1\n";
const std::string Hole = FlatLand + "dig 0 10 0 1 8 1\ngo 0 10.3 0\n";
const std::string Corridor = FlatLand + "dig -6 10 0 13 2 1\ngo 0 10.3 0\n";
/// Returns the commands that lay rails along the corridor.
std::string Rails() {
  std::string all;
  for (int x = -6; x <= 6; ++x) all += engine::Join("lay ", x, " 10 0 350\n");
  return all;
}
const std::vector<Situation> Situations = {
    {"", "Drive", "drive vehicles/Car/Car\n"},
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
    {"", "HoleWithZombie", Hole + "creature Zombie 0 12 0\n", 15},
    {"", "HoleWithSheep", Hole + "creature Sheep 0 12 0\n", 15},
    {"", "HoleWithThreeSheep",
     Hole + "creature Sheep 0 12 0\ncreature Sheep 0 14 0\ncreature Sheep 0 16 0\n", 15},
    {"", "HoleWithVillager", Hole + "creature Person 0 12 0\n", 15},
    {"", "CorridorWithHorse", Corridor + "creature Horse 2 9.6 0\n", 15},
    {"", "CorridorWithCow", Corridor + "creature Cow 2 9.6 0\n", 15},
    {"", "RoomWithFourAnimals",
     FlatLand + "dig -2 10 -2 4 3 4\ngo 0 10.3 0\ncreature Cow 1 9.6 0\ncreature Sheep 1 9.6 1\n"
                "creature Horse 0 9.6 1\ncreature Chicken -1 9.6 0\n",
     15},
    {"", "LowGarage", FlatLand + "dig -3 10 -4 7 2 9\ngo 0 10.3 -3\ndrive vehicles/Car/Car\n", 15},
    {"", "PitThroughTheWorld", FlatLand + "dig -4 -20 -4 9 36 9\nwait 20\ngo 0 5 0\n", 15},
    {"", "TreeHouse", FlatLand + "build 1 16 1 \"Tree house\"\ngo 4 16.3 4\n", 15},
    {"", "TrainInTunnel",
     Corridor + Rails() + "place 0 9.5 0 vehicles/rails/Locomotive\nwait 0.5\nhold E 0.1\n", 15},
    {"", "Horse", "ride mobs/Horse/Horse\n", 15},
    {"", "Dragon", "ride mobs/Dragon/Dragon\n", 15},
};

/// Returns the start of each edition, each vehicle at a shore, and the situations from above.
std::vector<Situation> AllSituations() {
  std::vector<Situation> all{{"", "Start", ""}};
  const std::string game = engine::Device::GameFolder();
  for (const auto& folder : std::filesystem::directory_iterator(game + "/editions"))
    all.push_back({folder.path().filename(), "Start", ""});
  for (const auto& folder : std::filesystem::directory_iterator(game + "/content/vehicles")) {
    const std::string name = folder.path().filename();
    if (std::filesystem::exists(folder.path() / (name + ".xml")))
      all.push_back(
          {"", name, "go 6 14.6 91\nwait 1\ndrive vehicles/" + name + "/" + name + "\n", 10});
  }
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
  const auto& [edition, name, script, seconds] = GetParam();
  engine::Resources::MountContent();
  for (const auto& folder : EditionFolders(edition)) engine::Resources::Mount(folder);
  engine::Scenes::LoadNow("Boot");
  const char* seed = std::getenv("TEST_SEED");
  const std::string all =
      engine::Join("seed ", seed ? seed : "1", '\n', Start, script, "fumble ", seconds, '\n');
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
