// A physics step with many creatures that walk around in a landscape.
#include "mobs/animal_mob.h"
#include "mobs/spawning/mobs_manager.h"
#include "play.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

namespace {
using engine::vec3;

/// 100 sheep that walk without pausing. The argument 0 measures the same landscape without them.
void BM_Step100Sheep(benchmark::State& state) {
  Play play;
  const vec3 start = Dunmarl::Engine::EngineInstance->startPlayerPosition;
  for (int i = 0, made = 0; made < state.range(0) && i < 2000; ++i) {
    const vec3 position = start + vec3(i % 40 - 20, 16, i / 40 - 25);
    const auto ground = Dunmarl::Standing::GroundBelow(position);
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

/// Eight monsters, the most that come at a time, hunt a player who is walled in. The search for
/// their paths then has to cover the whole area around the player.
void BM_Step8Monsters(benchmark::State& state) {
  Play play;
  const vec3 start = Player::get()->Feet();
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z)
      for (int y = 0; y <= 3; ++y)
        if (x || z || y == 3)
          Dunmarl::Engine::PositionToVoxelInfo(start + vec3(x, float(y) + 0.5f, z))
              .SetVoxel(5, true);
  const char* kinds[] = {"Zombie", "Spider", "Ghost"};
  for (int i = 0; i < state.range(0); ++i) {
    const vec3 position = start + engine::FromEuler({0, 45.0f * float(i), 0}) * vec3(0, 12, 14);
    const auto ground = Dunmarl::Standing::GroundBelow(position);
    const auto kind = MobsContainer::GetMobByName(kinds[i % 3]);
    MobsManager::get()->Spawn({.kind = kind, .position = ground.value_or(position)});
  }
  engine::Loop::Run(2, 0.02);
  for (auto _ : state) engine::Loop::Run(0.02, 0.02);
}
BENCHMARK(BM_Step8Monsters)->Arg(0)->Arg(8)->Arg(0)->Arg(8)->Unit(benchmark::kMicrosecond);

}  // namespace
