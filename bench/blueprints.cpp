// The largest plan is moved over the land, placed and built. Each counter is the longest frame in
// milliseconds of processor time on the main thread. None may take more than 20.
#include <ctime>
#include <filesystem>

#include "bench/play.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "crafting/blueprints/isometric_object_placement_state.h"
#include "engine/walkthrough/command.h"

namespace {
using Common::Managers::Manager;

/// The processor time of this thread.
double Milliseconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

/// Runs some frames, calls `action` before each, and returns the time of the longest frame.
double LongestFrame(
    int frames, const std::function<void()>& action = [] {}) {
  double longest = 0;
  for (int i = 0; i < frames; ++i) {
    const double start = Milliseconds();
    action();
    engine::Loop::Frame(1.0 / 60);
    longest = std::max(longest, Milliseconds() - start);
  }
  return longest;
}

void LargestPlan(benchmark::State& state) {
  const std::string folder = std::filesystem::temp_directory_path() / "bench-blueprints";
  for (auto _ : state) {
    Play play(folder);
    auto& plans = Manager::Get<BlueprintManager>();
    state.counters["open"] = LongestFrame(10, [once = true]() mutable {
      if (std::exchange(once, false)) engine::RunCommand("plan Castle");
    });
    auto* building = engine::FindFirst<IsometricPlaceableBlueprint>();
    engine::Object& camera = *engine::FindObject("isometric camera");
    state.counters["move"] = LongestFrame(300, [&] { building->Move({0.4f, 1}, camera); });
    state.counters["turn"] = LongestFrame(8, [&] { building->OnRotate(); });
    state.counters["place"] = LongestFrame(30, [&, once = true]() mutable {
      if (!std::exchange(once, false)) return;
      building->OnPlace();
      States::ReturnToPlay();
    });
    state.counters["a block"] = LongestFrame(100, [&] {
      const auto& plan = *plans.placedBlueprints().at(0);
      plans.FillVoxelInPosition(plan.FindNext(plan.bounds.center)->position);
    });
    plans.InstantFillAllBlueprint(*plans.placedBlueprints().at(0));
    state.counters["grow"] = LongestFrame(300);
    state.counters["left"] = double(plans.placedBlueprints().size());
    std::filesystem::remove_all(folder);
  }
}
BENCHMARK(LargestPlan)->Iterations(1)->Unit(benchmark::kSecond);
}  // namespace
