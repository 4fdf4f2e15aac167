// A physics step with ten cars of the traffic. For comparison, it is also measured with ten walking
// sheep, and with neither.
#include "engine/walkthrough/command.h"
#include "mobs/animal_mob.h"
#include "play.h"
#include "player/player.h"
#include "vehicles/traffic/car_mob.h"
#include "voxel/core/standing.h"

namespace {
using engine::vec3;
enum { Nobody, Cars, Sheep };

/// Creates them on the street near the start of the first world.
void BM_StepTen(benchmark::State& state) {
  Play play;
  engine::RunCommand("go -30 60 78");
  engine::Loop::Run(5, 0.02);
  if (auto* traffic = engine::FindObject("Traffic")) engine::DestroyNow(traffic);
  int made = 0;
  for (int z = 30; made < 10 && z < 126 && state.range(0) != Nobody; z += 3) {
    const bool drives = state.range(0) == Cars;
    engine::Object* object = engine::Instantiate(drives ? "vehicles/Car/Car" : "mobs/Sheep/Sheep");
    if (drives) {
      if (object->Add<CarMob>().Begin({-40, 17, z}, 0)) ++made;
      continue;
    }
    object->SetPosition(vec3(-40, 17.5f, z));
    auto& mob = *object->Get<AnimalMob>();
    mob.wanderWaitFrom = mob.wanderWaitTo = 0;
    ++made;
  }
  state.counters["made"] = made;
  engine::Loop::Run(2, 0.02);
  for (auto _ : state) engine::Loop::Run(0.02, 0.02);
}
BENCHMARK(BM_StepTen)
    ->ArgName("nobody, cars, sheep")
    ->Arg(Nobody)
    ->Arg(Cars)
    ->Arg(Sheep)
    ->Arg(Nobody)
    ->Arg(Cars)
    ->Arg(Sheep)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
