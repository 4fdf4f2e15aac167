// The search for lakes around the player. The game does it at most once a second, after the
// landscape has changed.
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

/// The work of an ordinary frame, without a new search.
void LakesInAFrame(benchmark::State& state) {
  Play play;
  auto& lakes = *engine::FindFirst<LakeNavigator>();
  for (auto _ : state) lakes.OnFrame();
}
BENCHMARK(LakesInAFrame)->Unit(benchmark::kMicrosecond);
}  // namespace
