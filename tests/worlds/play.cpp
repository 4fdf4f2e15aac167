#include "tests/worlds/play.h"

#include <filesystem>

#include "common/core/calendar.h"
#include "engine/core/scene.h"
#include "engine/graphics/window.h"
#include "engine/walkthrough/command.h"
#include "framework/game_setup.h"
#include "options/global_settings.h"
#include "screens/loading/loading_state.h"

namespace Play {

SavedWorldManager& Worlds() { return Manager::Get<SavedWorldManager>(); }
std::string Do(const std::string& command) { return engine::RunCommand(command); }
void Pass(double seconds) { engine::Loop::Run(seconds, 0.05); }

int Cell(int x, int y, int z) {
  std::string answer;
  for (int i = 0; i < 100 && (i == 0 || answer == "none"); ++i) {
    answer = Do(engine::Join("cell ", x, " ", y, " ", z));
    if (answer == "none") Pass(0.1);
  }
  return std::stoi(answer);
}
void Put(int x, int y, int z, int block) {
  Cell(x, y, z);
  Do(engine::Join("put ", x, " ", y, " ", z, " ", block));
}

void WaitForWorld() {
  for (int i = 0; i < 100; ++i) {
    Pass(0.1);
    if (!States::IsPlaying()) continue;
    Pass(0.5);  // at first, the player's presses don't count
    return;
  }
  ADD_FAILURE() << "no world after 10 seconds";
}

void StartGame(const std::string& edition) {
  engine::Window::Close();  // an earlier test may have left it open, and drawing is slow
  engine::Window::SetSize(1280, 720);
  engine::Resources::MountContent();
  engine::Resources::Mount(TestFolder + "/worlds/content");
  for (const auto& folder : EditionFolders(edition)) engine::Resources::Mount(folder);
  engine::Store::Set("hasShownClothsChanging", 1);
  engine::Store::Set("hasShownMultiPageTutorial", 1);
  // Today's daily reward counts as shown.
  engine::Store::Set("DRLastShown", static_cast<int>(Today()));
  engine::Store::Set("guides.firstSteps", 2);
  engine::Store::Set("nights.explained", 1);
  engine::Store::Set("playerSessionNo", 0);  // in the first session no offers or news open
  engine::Scenes::LoadNow("Boot");
  GlobalSettings::SetMode(GlobalSettings::MovingMode::FLYING);  // so that the player doesn't fall
  Pass(0.1);
}

void Start(const std::string& edition) {
  StartGame(edition);
  Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
  if (edition.empty()) return WaitForWorld();
  Pass(4);  // the edition may show a screen of its own over the world
}

void Enter(const std::string& id, bool save) {
  Worlds().ChangeWorld(id, save);
  WaitForWorld();
}

StoreTest::StoreTest() {
  engine::Device::SetDataFolder(folder);
  EXPECT_TRUE(engine::Store::Open());
}
StoreTest::~StoreTest() {
  engine::Store::Close();
  engine::Device::SetDataFolder("");
  std::filesystem::remove_all(folder);
}
void StoreTest::CloseAndStart() {
  engine::Loop::Quit();
  engine::Loop::Reset();
  engine::Clock::UseSteppedTime();
  ASSERT_TRUE(engine::Store::Open());
  Start();
}

}  // namespace Play
