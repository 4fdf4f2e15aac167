// Finding the lakes in the land around the player. It is done when the land has changed, at most
// once a second: a frame's part is a sixtieth of this.
#include "bench/play.h"
#include "minigames/fishing/lake_navigator.h"

namespace {
void SearchForLakes(benchmark::State& state) {
  Play play;
  auto& lakes = *engine::FindFirst<LakeNavigator>();
  for (auto _ : state) lakes.Search();
  state.counters["lakes"] = double(lakes.lakes().size());
}
BENCHMARK(SearchForLakes)->Unit(benchmark::kMicrosecond);

/// What it costs in every frame.
void LakesInAFrame(benchmark::State& state) {
  Play play;
  auto& lakes = *engine::FindFirst<LakeNavigator>();
  for (auto _ : state) lakes.OnFrame();
}
BENCHMARK(LakesInAFrame)->Unit(benchmark::kMicrosecond);
}  // namespace
