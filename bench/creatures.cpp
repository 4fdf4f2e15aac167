// What creatures cost that walk about among blocks: a physics step of a hundred of them.
#include "mobs/animal_mob.h"
#include "play.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

namespace {
using engine::vec3;

/// Which walk without a pause; an argument of 0 shows what the land costs without them.
void BM_Step100Sheep(benchmark::State& state) {
  Play play;
  const vec3 start = Dunmarl::Engine::EngineInstance->startPlayerPosition;
  for (int i = 0, made = 0; made < state.range(0) && i < 2000; ++i) {
    const vec3 place = start + vec3(i % 40 - 20, 16, i / 40 - 25);
    const auto ground = Dunmarl::Standing::GroundBelow(place);
    if (!ground || !Dunmarl::Standing::Fits(*ground, {.width = 0.8f})) continue;
    engine::Object* sheep = engine::Instantiate("mobs/Sheep/Sheep");
    sheep->SetPosition(*ground);
    auto& mob = *sheep->Get<AnimalMob>();
    mob.wanderWaitFrom = mob.wanderWaitTo = 0;
    ++made;
  }
  engine::Loop::Run(2, 0.02);
  for (auto _ : state) engine::Loop::Run(0.02, 0.02);
}
BENCHMARK(BM_Step100Sheep)->Arg(0)->Arg(100)->Arg(0)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace
