#include "engine/animation/animator.h"

#include <benchmark/benchmark.h>

#include "engine/core/loop.h"

namespace {
using namespace engine;

/// A frame with 200 figures that have six limbs each. All are in the same state of the controller
/// that people use in the game.
void Figures(benchmark::State& run, const char* state) {
  Loop::Reset();
  Resources::MountContent();
  for (int i = 0; i < 200; ++i) {
    Object& figure = CreateObject("figure");
    for (const char* limb :
         {"mainBody", "head", "leftShoulder", "rightShoulder", "leftLeg", "rightLeg"})
      CreateObject(limb, &figure);
    auto& animator = figure.Add<Animator>();
    animator.controller = Load<Controller>("figures/two-legs/motion");
    animator.SetBool("walking", true);
    animator.Play(state, static_cast<float>(i) / 200);
  }
  for (auto _ : run) Loop::Frame(1.0 / 120);
  Loop::Reset();
}
BENCHMARK_CAPTURE(Figures, Walking, "Walk")->Unit(benchmark::kMicrosecond);

/// A frame with 200 UI notices whose animation has ended.
void Notices(benchmark::State& run) {
  Loop::Reset();
  Resources::MountContent();
  for (int i = 0; i < 200; ++i) {
    auto& animator = CreateObject("notice").Add<Animator>();
    animator.controller = Load<Controller>("animations/pop");
    animator.SetTrigger("Show");
  }
  Loop::Run(1);
  for (auto _ : run) Loop::Frame(1.0 / 120);
  Loop::Reset();
}
BENCHMARK(Notices)->Unit(benchmark::kMicrosecond);

}  // namespace
