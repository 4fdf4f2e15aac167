// What an event costs that quests count: the player walks on in each physics step. Beside it, what
// storing the record each time would cost.
#include "quests/quests.h"

#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "framework/states/loading_state.h"
#include "player/inventory/player_data.h"
#include "screens/play/play.h"

namespace {
using Common::Managers::Manager, Common::Managers::StateMachineManager;

/// A player who did a thousand quests of worlds.
struct Play {
  Play() {
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    engine::Resources::MountContent();
    engine::Scenes::LoadNow("Boot");
    engine::Loop::Run(0.1);
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    while (!States::IsPlaying()) engine::Loop::Run(0.1);
    Quest quest;
    quest.world = "pellmor.world1";
    for (quest.id = 1000; quest.id < 2000; ++quest.id) Progress().SetWorldQuestProgress(quest, 1);
  }
  ~Play() { engine::Loop::Reset(); }
  static PlayerQuests& Progress() { return PlayerData::get().playerQuests; }
};

void Walk(benchmark::State& state) {
  Play play;
  for (auto _ : state) Quests::get().OnPlayerWalk({0, 20, 0}, 0.1f, Quests::Way::WALKING);
}
BENCHMARK(Walk);

void PlaceBlocks(benchmark::State& state) {
  Play play;
  for (auto _ : state) Quests::get().OnBlockPut(5);
}
BENCHMARK(PlaceBlocks);

void StoreTheRecord(benchmark::State& state) {
  Play play;
  for (auto _ : state) Play::Progress().SaveToPrefs();
}
BENCHMARK(StoreTheRecord)->Unit(benchmark::kMicrosecond);
}  // namespace
