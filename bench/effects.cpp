// 50 particle systems with 200 living particles each.
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/particles.h"

namespace {
using namespace engine;

// Brings all systems to a steady number of particles before anything is timed.
struct Systems {
  Systems() {
    Loop::Reset();
    for (int i = 0; i < 50; ++i) {
      auto& system = CreateObject("effect").Add<ParticleSystem>();
      system.rate = 100;
      system.lifetime = 2;
      system.gravity = 1;
      system.sizeOverLife = {0, 1, 0};
      system.colorOverLife = {{1, 1, 1, 1}, {1, 0, 0, 0}};
      // A rate of 100 per second and a lifetime of 2 seconds give 200 living particles. Three
      // seconds are longer than a lifetime, so from here on births and deaths balance.
      system.Advance(3);
      all.push_back(&system);
    }
  }
  ~Systems() { Loop::Reset(); }
  // The objects belong to the world, and these pointers end with the reset in the destructor.
  std::vector<ParticleSystem*> all;
};

void SimulateParticles(benchmark::State& state) {
  Systems systems;
  for (auto _ : state)
    for (auto* system : systems.all) system->Advance(1.0f / 60);
}
BENCHMARK(SimulateParticles)->Unit(benchmark::kMicrosecond);

void BuildParticleMeshes(benchmark::State& state) {
  Systems systems;
  // Must come after `systems`, whose constructor resets the world.
  auto& camera = CreateObject("camera").Add<Camera>();
  DrawList list;
  for (auto _ : state) {
    // Without this the list would grow with each iteration.
    list.entries.clear();
    for (auto* system : systems.all) system->Draw(camera, list);
  }
}
BENCHMARK(BuildParticleMeshes)->Unit(benchmark::kMicrosecond);

}  // namespace
