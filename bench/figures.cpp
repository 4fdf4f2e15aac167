// A frame with a hundred walking sheep at 1280 x 720. They are drawn model by model, and combined
// by their Figure component. "None" is the same frame without sheep. Compare the values of "best",
// the fastest of many runs.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/animation/animator.h"
#include "engine/core/loop.h"
#include "engine/core/template.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/figure.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/window.h"

namespace {
using namespace engine;

enum Mode { None, ModelByModel, AsFigures };

/// Ten rows of sheep; the nearest row is at `distance` from the camera.
void WalkingSheep(benchmark::State& state, Mode mode, float distance) {
  Loop::Reset();
  Resources::MountContent();
  Resources::Mount("tests/gallery");
  if (!Window::IsOpen()) Window::Open("bench", 1280, 720, true);
  Object& sun = CreateObject("sun");
  sun.SetAngles({50, 30, 0});
  sun.Add<Light>().kind = Light::Kind::Sun;
  Object& eye = CreateObject("eye");
  eye.SetPosition({0, 3, 0});
  eye.SetAngles({8, 0, 0});
  eye.Add<Camera>().farClip = 200;
  auto sheep = Load<Template>("sheep/sheep");
  for (int i = 0; i < (mode == None ? 0 : 100); ++i) {
    Object& object = Instantiate(*sheep);
    object.SetPosition({(i % 10 - 4.5f) * 1.4f, 0, distance + i / 10 * 2.0f});
    object.SetAngles({0, i * 37.0f, 0});
    object.Get<Figure>()->SetEnabled(mode == AsFigures);
    object.Get<Animator>()->SetBool("walking", true);
  }
  Loop::Run(0.5);
  auto before = Gpu::drawn;
  Loop::Frame(0.01);
  state.counters["calls"] = double(Gpu::drawn.calls - before.calls);
  state.counters["triangles"] = double(Gpu::drawn.triangles - before.triangles);
  for (auto _ : state) {
    constexpr int frames = 20;
    glFinish();
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; ++i) Loop::Frame(0.01);
    glFinish();
    std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    state.SetIterationTime(passed.count() / frames);
  }
  Loop::Reset();
}

void MeasureOften(benchmark::internal::Benchmark* benchmark) {
  benchmark->UseManualTime()
      ->Unit(benchmark::kMillisecond)
      ->Iterations(1)
      ->Repetitions(15)
      ->ReportAggregatesOnly()
      ->ComputeStatistics("best", [](const std::vector<double>& all) {
        return *std::min_element(all.begin(), all.end());
      });
}
BENCHMARK_CAPTURE(WalkingSheep, None, None, 6)->Apply(MeasureOften);
BENCHMARK_CAPTURE(WalkingSheep, ModelByModel, ModelByModel, 6)->Apply(MeasureOften);
BENCHMARK_CAPTURE(WalkingSheep, AsFigures, AsFigures, 6)->Apply(MeasureOften);
BENCHMARK_CAPTURE(WalkingSheep, ModelByModelFarAway, ModelByModel, 50)->Apply(MeasureOften);
BENCHMARK_CAPTURE(WalkingSheep, AsFiguresFarAway, AsFigures, 50)->Apply(MeasureOften);
}  // namespace
