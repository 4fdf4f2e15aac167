// Events that quests count, such as a placed block or a step of the player. For comparison, there
// is a benchmark that stores the player's record.
#include "quests/quest_manager.h"

#include "bench/play.h"
#include "player/inventory/player_data.h"

namespace {
/// A player who has made progress in a thousand quests.
struct ExperiencedPlayer : Play {
  ExperiencedPlayer() {
    Quest quest;
    quest.world = "pellmor.world1";
    for (quest.id = 1000; quest.id < 2000; ++quest.id) Progress().SetWorldQuestProgress(quest, 1);
  }
  static PlayerQuests& Progress() { return PlayerData::get().playerQuests; }
};

/// An event that counts for five global quests and one quest of the world. None of them is ever
/// completed.
void CountEvent(benchmark::State& state) {
  ExperiencedPlayer play;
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
BENCHMARK(CountEvent);

void CountPlayerStep(benchmark::State& state) {
  ExperiencedPlayer play;
  for (auto _ : state) Quests::get().OnPlayerWalk({0, 20, 0}, 0.1f, Quests::Way::WALKING);
}
BENCHMARK(CountPlayerStep);

void StorePlayerRecord(benchmark::State& state) {
  ExperiencedPlayer play;
  for (auto _ : state) ExperiencedPlayer::Progress().SaveToPrefs();
}
BENCHMARK(StorePlayerRecord)->Unit(benchmark::kMicrosecond);
}  // namespace
