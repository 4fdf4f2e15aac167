// The work of aiming in each frame of play: raycasts, hover actions, and the buttons that they
// show.
#include "bench/play.h"
#include "engine/graphics/camera.h"
#include "player/hover/camera_events_sender.h"

namespace {
/// Turns the camera around. The argument is its downward pitch in degrees.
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
