// Building the navigation mesh of a room, and a frame with people who walk through it.
#include <benchmark/benchmark.h>

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/navigation/floor.h"

namespace {
using namespace engine;

Floor& Room() {
  Loop::Reset();
  Clock::UseSteppedTime();
  Object& room = CreateObject("room");
  for (int i = 0; i < 12; ++i) {
    Object& table = CreateObject("table", &room);
    table.SetPosition({i % 4 * 3 - 4.5f, 0.5f, i / 4 * 2.5f - 2.5f});
    table.Add<BoxCollider>();
  }
  auto& floor = room.Add<Floor>();
  floor.size = {12, 8};
  return floor;
}

void BM_BuildNavigationMesh(benchmark::State& state) {
  Floor& floor = Room();
  for (auto _ : state) {
    floor.Changed();
    floor.OnFrame();
  }
  Loop::Reset();
}
BENCHMARK(BM_BuildNavigationMesh)->Unit(benchmark::kMillisecond);

/// A frame with walkers that always have a new destination. The argument is their number.
void BM_FrameOfWalkers(benchmark::State& state) {
  Room();
  std::vector<Walker*> walkers;
  for (int i = 0; i < state.range(0); ++i) {
    Object& person = CreateObject("person");
    person.SetPosition({i - 5, 0, 3.5f});
    walkers.push_back(&person.Add<Walker>());
  }
  int destinations = 0;
  for (auto _ : state) {
    for (Walker* walker : walkers)
      if (walker->Arrived()) {
        ++destinations;
        walker->GoTo({destinations * 7 % 11 - 5, 0, destinations * 5 % 7 - 3});
      }
    Loop::Frame(1.0 / 60);
  }
  Loop::Reset();
}
BENCHMARK(BM_FrameOfWalkers)->Arg(0)->Arg(11)->Unit(benchmark::kMicrosecond);
}  // namespace
