// The panel with the blocks in the pause menu: opening it and changing its tabs. Each time is that
// of the whole frame in which this happens, at 1280 x 720.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/core/clock.h"
#include "engine/core/scene.h"
#include "framework/game_setup.h"
#include "player/inventory/blocks_fragment.h"
#include "screens/pause/pause_state.h"
#include "screens/title/title_state.h"

namespace {
using Common::Managers::Manager, Common::Managers::StateMachineManager;

// glFinish blocks until the GPU has carried out all commands, so the drawing counts towards the
// measured time and not just the submission of the commands.
void Frame() {
  engine::Loop::Frame(0.01);
  glFinish();
}

/// The game, in a world without a player.
class Game {
 public:
  // Frames run until the title state is current. The check for the manager has to come first: `||`
  // then skips Screens() as long as there is no manager to get. The player goes before the first
  // frame after the scene is loaded, so no frame started here sees both.
  Game() {
    auto setup = GameSetup();
    setup.hidden = true;
    // folder_ is declared further down but has its value already, since members are initialized
    // before the constructor's body runs.
    setup.dataFolder = folder_;
    if (!engine::Game::Start(setup)) throw std::runtime_error("The game can't start");
    engine::Clock::UseRealTime();
    while (!engine::FindFirst<StateMachineManager>() ||
           !Screens().IsCurrentStateA<States::TitleState>())
      Frame();
    engine::Scenes::LoadNow("Gameplay");
    engine::DestroyNow(engine::FindTagged("Player"));
    Frame();
  }
  // The game ends before its data folder is removed, so it isn't running while its files
  // disappear.
  ~Game() {
    engine::Game::End();
    std::filesystem::remove_all(folder_);
  }
  static StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }

 private:
  std::string folder_ = std::filesystem::temp_directory_path() / "pebblewick-bench";
};

// Only the push and the frame after it are timed. The pop gets a frame of its own while the timer
// is paused, so that each iteration starts with the menu closed.
void OpenMenu(benchmark::State& state) {
  Game game;
  for (auto _ : state) {
    game.Screens().PushState<States::PauseState>();
    Frame();
    state.PauseTiming();
    game.Screens().PopState();
    Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenMenu)->Unit(benchmark::kMillisecond);

// The menu is opened before the loop, which leaves the cost of opening it out of the result.
void FrameWithMenu(benchmark::State& state) {
  Game game;
  game.Screens().PushState<States::PauseState>();
  Frame();
  for (auto _ : state) Frame();
}
BENCHMARK(FrameWithMenu)->Unit(benchmark::kMillisecond);

void ChangeCategory(benchmark::State& state) {
  Game game;
  game.Screens().PushState<States::PauseState>();
  Frame();
  auto* panel = engine::FindFirst<BlocksFragment>();
  using Category = Dunmarl::Category;
  for (auto _ : state) {
    // Asking for the current tab makes each call a real change, whichever tab the panel starts
    // with.
    panel->ChangeTab(panel->currentCategory() == Category::basic ? Category::organic
                                                                 : Category::basic);
    Frame();
  }
}
BENCHMARK(ChangeCategory)->Unit(benchmark::kMillisecond);
}  // namespace
