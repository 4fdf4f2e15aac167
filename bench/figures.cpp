// A frame with a hundred walking sheep of the gallery before the eye at 1280 x 720, drawn model by
// model and as figures. "best" is the figure to compare; "none" draws the same place without them.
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

enum Way { None, ModelByModel, AsFigures };

/// Ten rows; the nearest is `away` from the eye.
void GrazingSheep(benchmark::State& state, Way way, float away) {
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
  for (int i = 0; i < (way == None ? 0 : 100); ++i) {
    vec3 place((i % 10 - 4.5f) * 1.4f, 0, away + i / 10 * 2.0f);
    Object& one = Instantiate(*sheep);
    one.SetPosition(place);
    one.SetAngles({0, i * 37.0f, 0});
    one.Get<Figure>()->SetEnabled(way == AsFigures);
    auto* motion = one.Get<Animator>();
    motion->SetBool("walking", true);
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

void OfAHundred(benchmark::internal::Benchmark* benchmark) {
  benchmark->UseManualTime()
      ->Unit(benchmark::kMillisecond)
      ->Iterations(1)
      ->Repetitions(15)
      ->ReportAggregatesOnly()
      ->ComputeStatistics("best", [](const std::vector<double>& all) {
        return *std::min_element(all.begin(), all.end());
      });
}
BENCHMARK_CAPTURE(GrazingSheep, None, None, 6)->Apply(OfAHundred);
BENCHMARK_CAPTURE(GrazingSheep, ModelByModel, ModelByModel, 6)->Apply(OfAHundred);
BENCHMARK_CAPTURE(GrazingSheep, AsFigures, AsFigures, 6)->Apply(OfAHundred);
BENCHMARK_CAPTURE(GrazingSheep, ModelByModelFarAway, ModelByModel, 50)->Apply(OfAHundred);
BENCHMARK_CAPTURE(GrazingSheep, AsFiguresFarAway, AsFigures, 50)->Apply(OfAHundred);
}  // namespace
