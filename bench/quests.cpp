// What an event costs that quests count, and a step of the player, of which there are 50 a second.
// Beside them, what storing the record each time would cost.
#include "quests/quest_manager.h"

#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/store/store.h"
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
    engine::Store::Set("hasShownClothsChanging", 1);  // he was there before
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

/// Counts for five global quests and one of the world, none of which is ever done.
void CountAnEvent(benchmark::State& state) {
  Play play;
  auto& quests = Manager::Get<QuestManager>();
  QuestKind kind;
  kind.questType = QuestType::PlaceBlocksAny;
  kind.questWeight = 1;
  kind.req_b = 10;
  quests.worldsQuests.rules.kinds = {kind};
  quests.ReRollWorldQuest();
  int steps = 0;
  for (auto _ : state) quests.SetQuestOfType(QuestType::PlaceBlocksAny, ++steps % 8);
}
BENCHMARK(CountAnEvent);

void StepAside(benchmark::State& state) {
  Play play;
  for (auto _ : state) Quests::get().OnPlayerWalk({0, 20, 0}, 0.1f, Quests::Way::WALKING);
}
BENCHMARK(StepAside);

void StoreTheRecord(benchmark::State& state) {
  Play play;
  for (auto _ : state) Play::Progress().SaveToPrefs();
}
BENCHMARK(StoreTheRecord)->Unit(benchmark::kMicrosecond);
}  // namespace
