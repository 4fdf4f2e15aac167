// What an event costs that quests count, and a step of the player, of which there are 50 a second.
// Beside them, what storing the record each time would cost.
#include "quests/quest_manager.h"

#include "bench/play.h"
#include "player/inventory/player_data.h"

namespace {
/// A player who did a thousand quests of worlds.
struct OldHand : Play {
  OldHand() {
    Quest quest;
    quest.world = "pellmor.world1";
    for (quest.id = 1000; quest.id < 2000; ++quest.id) Progress().SetWorldQuestProgress(quest, 1);
  }
  static PlayerQuests& Progress() { return PlayerData::get().playerQuests; }
};

/// Counts for five global quests and one of the world, none of which is ever done.
void CountAnEvent(benchmark::State& state) {
  OldHand play;
  auto& quests = Common::Managers::Manager::Get<QuestManager>();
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
  OldHand play;
  for (auto _ : state) Quests::get().OnPlayerWalk({0, 20, 0}, 0.1f, Quests::Way::WALKING);
}
BENCHMARK(StepAside);

void StoreTheRecord(benchmark::State& state) {
  OldHand play;
  for (auto _ : state) OldHand::Progress().SaveToPrefs();
}
BENCHMARK(StoreTheRecord)->Unit(benchmark::kMicrosecond);
}  // namespace
