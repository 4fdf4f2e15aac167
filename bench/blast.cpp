// The duration of a frame with a large explosion, and that of an ordinary frame for comparison.
#include "bench/play.h"
#include "combat/voxel_explosion.h"
#include "player/player.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::Engine;

/// Fills 10 x 10 x 6 cells around a position with earth; with `belowWater` the layer above it with
/// water. Returns the number of cells.
int FillEarth(engine::vec3 center, bool belowWater) {
  const auto middle = Engine::PositionToVoxelInfo(center);
  int count = 0;
  for (int y = -1; y < 5 + belowWater; ++y)
    for (int x = -5; x < 5; ++x)
      for (int z = -5; z < 5; ++z, ++count)
        Dunmarl::VoxelInfo(middle.index + Dunmarl::Index(x, y, z), *middle.chunk)
            .SetVoxel(y < 5 ? 1 : Engine::usefulIDs.waterBlockID, true);
  return count;
}

void BM_Blast(benchmark::State& state) {
  Play play;
  const engine::vec3 center = glm::round(Player::get()->Feet()) + engine::vec3(0, 12, 0);
  for (auto _ : state) {
    state.PauseTiming();
    state.counters["cells"] = FillEarth(center, state.range(0) == 2);
    engine::Loop::Run(1);
    state.ResumeTiming();
    if (state.range(0)) VoxelExplosion::ExplodeTerrain(center, 5, {.down = true});
    engine::Loop::Frame(1.0 / 60);
  }
}
BENCHMARK(BM_Blast)
    ->ArgName("0 none, 1 dry, 2 below water")
    ->Arg(0)
    ->Arg(1)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20);
}  // namespace
