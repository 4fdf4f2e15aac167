// Switching to another world, with drawing at 1280 x 720. The fixed waits of the loading screen
// take no real time.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/scene.h"
#include "engine/graphics/window.h"
#include "engine/store/store.h"
#include "screens/loading/loading_state.h"
#include "screens/play/play.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

namespace {
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

void Frame(double seconds) {
  engine::Loop::Frame(seconds);
  glFinish();
}

/// Runs frames until the player is in the world, and the ground below is loaded.
void FinishLoading() {
  do Frame(0.5);
  while (!States::IsPlaying());
  engine::vec3 feet = engine::FindTagged("Player")->Position() - engine::vec3(0, 3, 0);
  while (!Dunmarl::Engine::PositionToVoxelInfo(feet)) Frame(1.0 / 60);
}

void SwitchWorlds(benchmark::State& state) {
  engine::Loop::Reset();
  engine::Window::Open("bench", 1280, 720, true);
  engine::Resources::MountContent();
  engine::Clock::UseSteppedTime();
  engine::Scenes::LoadNow("Boot");
  engine::Store::Set("hasShownClothsChanging", 1);
  Frame(0.1);
  Frame(0.1);
  Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
  FinishLoading();
  auto& worlds = Manager::Get<SavedWorldManager>();
  const std::string ids[] = {worlds.GetCurrentWorld().uniqueId, worlds.AddNewUserWorld("other")};
  int now = 0;
  for (auto _ : state) {
    worlds.ChangeWorld(ids[now ^= 1], true);
    FinishLoading();
  }
  engine::Loop::Reset();
  engine::Window::Close();
}
BENCHMARK(SwitchWorlds)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
