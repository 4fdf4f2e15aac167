// What aiming costs in each frame of play: the rays, the hover actions and the buttons they offer.
#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/graphics/camera.h"
#include "engine/store/store.h"
#include "framework/states/loading_state.h"
#include "player/hover/camera_events_sender.h"
#include "screens/play/play.h"

namespace {
using Common::Managers::Manager, Common::Managers::StateMachineManager;

/// The game as it is played, without a window.
struct Play {
  Play() {
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    engine::Resources::MountContent();
    engine::Scenes::LoadNow("Boot");
    engine::Store::Set("hasShownClothsChanging", 1);
    engine::Loop::Run(0.1);
    auto& screens = Manager::Get<StateMachineManager>();
    screens.SetState<States::LoadLevelState>();
    while (!States::IsPlaying()) engine::Loop::Run(0.1);
    engine::Loop::Run(5);
  }
  ~Play() { engine::Loop::Reset(); }
};

/// Looks around, so many degrees down.
void Aim(benchmark::State& state) {
  Play play;
  auto& sender = *engine::FindFirst<CameraEventsSender>();
  engine::Object& head = *sender.Owner().GetInChildren<engine::Camera>()->Owner().Parent();
  float yaw = 0;
  int blocks = 0;
  for (auto _ : state) {
    head.SetAngles({float(state.range(0)), yaw += 7, 0});
    sender.OnFrame();
    blocks += bool(sender.raycastHitInfo().voxelHit);
  }
  state.counters["blocks"] = benchmark::Counter(blocks, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Aim)->Arg(-20)->Arg(5)->Arg(40)->Unit(benchmark::kMicrosecond);
}  // namespace
