// The work of the main thread when the store begins to write, while the player builds fast. All
// features then hand over what has changed. The disk itself is written by another thread.
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "bench/play.h"
#include "engine/core/event.h"
#include "engine/walkthrough/command.h"
#include "interactive/pickups.h"
#include "voxel/core/engine.h"

namespace {

/// Saves the blocks that were placed since the last write. The argument 2 spreads them over the 2 x
/// 2 chunks that a player can reach, and 4 over the 4 x 4 chunks of a large plan.
void WritingWhileBuilding(benchmark::State& state) {
  const std::string folder =
      std::filesystem::temp_directory_path() / ("bench-saving-" + std::to_string(getpid()));
  double longest = 0;
  {
    Play play(folder);
    engine::RunCommand("go 8 80 8");
    engine::Loop::Run(2, 0.05);
    for (int i = 0; i < 200; ++i)  // pickups on the ground are saved, too
      Pickups::Drop(ResourcePickup(8), {i % 20, 90, i / 20});
    int block = 1;
    for (auto _ : state) {
      state.PauseTiming();
      block = 3 - block;
      const int chunks = int(state.range(0)), chunkWidth = 16;
      for (int x = 0; x < chunks; ++x)
        for (int z = 0; z < chunks; ++z)
          for (int i = 0; i < 12; ++i)
            if (auto cell = Dunmarl::Engine::PositionToVoxelInfo(
                    {x * chunkWidth - 16 + i, 78, z * chunkWidth - 16 + i % 3}))
              cell.SetVoxel(std::uint16_t(block), true);
      engine::Loop::Run(0.1, 0.05);
      state.ResumeTiming();
      const auto start = std::chrono::steady_clock::now();
      engine::Store::BeforeWriting()();
      const std::chrono::duration<double, std::milli> taken =
          std::chrono::steady_clock::now() - start;
      longest = std::max(longest, taken.count());
    }
  }
  std::filesystem::remove_all(folder);
  state.counters["longest_ms"] = longest;
}
BENCHMARK(WritingWhileBuilding)->Arg(2)->Arg(4)->Unit(benchmark::kMillisecond)->Iterations(50);

}  // namespace
