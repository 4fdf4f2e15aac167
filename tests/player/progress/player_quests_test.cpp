/*
 * Checks how quest progress is set, counted, saved and loaded. Each test starts with a
 * PlayerQuests read from the store and passes it step counts, which replace the old value, or
 * distances, which add up. SaveToPrefs writes the state that a second object can then load.
 */
#include "player/progress/player_quests.h"

#include "engine/store/store.h"
#include "tests/engine/fixture.h"

namespace {
struct WithContent : EngineTest {
  // A base is constructed before the members of the derived fixture, so the content is mounted by
  // the time the member quests is loaded.
  WithContent() { engine::Resources::MountContent(); }
};
struct PlayerQuestsTest : WithContent {
  static Quest Wish(int id, int steps, const std::string& world = "meadow.2") {
    Quest quest;
    quest.id = id;
    quest.stepsNeeded = steps;
    quest.world = world;
    return quest;
  }
  PlayerQuests quests = PlayerQuests::LoadFromPlayerPrefs();
};

TEST_F(PlayerQuestsTest, AGlobalQuestCanOnlyBePassedOnce) {
  const Quest& first = *QuestList::Global()->Find(0);
  EXPECT_FALSE(quests.SetQuestProgress(first, first.stepsNeeded - 1));
  // The result is stepsNeeded minus the progress: one step short gives 1, two steps too many give
  // -2.
  EXPECT_EQ(quests.GetValueNeededToUnlocks(0), 1);
  EXPECT_FALSE(quests.SetQuestProgress(first, 1)) << "progress can also decrease";
  EXPECT_TRUE(quests.SetQuestProgress(first, first.stepsNeeded + 2));
  EXPECT_EQ(quests.GetValueNeededToUnlocks(0), -2);
  quests.SaveToPrefs();
  // A passed quest ignores later values, so nothing new has to be saved.
  EXPECT_FALSE(quests.SetQuestProgress(first, 0));
  EXPECT_FALSE(quests.changed());

  EXPECT_TRUE(quests.IsQuestPassed(std::vector<int>{}));
  EXPECT_TRUE(quests.IsQuestPassed({0}));
  EXPECT_FALSE(quests.IsQuestPassed({0, 1}));
}

TEST_F(PlayerQuestsTest, AWorldQuestFinishesOnceAndKeepsCounting) {
  const Quest wish = Wish(7, 10);
  int changes = 0;
  quests.onWorldQuestChange.Add([&](const Quest&) { ++changes; });
  std::vector<bool> finished;
  // With 10 steps needed, 12 finishes the quest. 16 doesn't finish it again, yet the change
  // callback still runs for it.
  for (int steps : {4, 8, 12, 16, 3}) finished.push_back(quests.SetWorldQuestProgress(wish, steps));
  EXPECT_EQ(finished, (std::vector<bool>{false, false, true, false, false}));
  EXPECT_EQ(changes, 5);
  EXPECT_EQ(quests.totalWorldQuestPassed(), 1);
  quests.SetWorldQuestProgress(Wish(8, 10), 9);
  quests.SetWorldQuestProgress(Wish(9, 1, "2"), 1);
  EXPECT_EQ(quests.GetQuestCountPassedInWorld("meadow.2"), 1) << "the world's id contains a dot";
  EXPECT_EQ(quests.GetQuestCountPassedInWorld("2"), 1);
  EXPECT_EQ(quests.GetQuestCountPassedInWorld(""), 0);
}

TEST_F(PlayerQuestsTest, DistancesAreCountedInWholeUnits) {
  using enum Quests::Way;
  auto go = [&](float distance) { return quests.CheckIncreaseOfWalkinQuest(WALKING, distance); };
  std::vector<int> steps;
  // The sums are 0.3, 0.6, 0.9, 1.2, 1.5, 1.8 and 2.1, so the fourth and the seventh call pass a
  // whole unit.
  for (int i = 0; i < 7; ++i) steps.push_back(go(0.3f));
  EXPECT_EQ(steps, (std::vector<int>{0, 0, 0, 1, 0, 0, 1}));
  EXPECT_EQ(quests.CheckIncreaseOfWalkinQuest(SWIMMING, 2.2f), 3)
      << "each kind of movement is counted separately";
}

TEST_F(PlayerQuestsTest, ProgressIsSavedAndLoaded) {
  quests.SetQuestProgress(*QuestList::Global()->Find(0), 500);
  quests.SetQuestProgress(*QuestList::Global()->Find(1), 2);
  quests.SetWorldQuestProgress(Wish(3, 5), 5);
  quests.CheckIncreaseOfWalkinQuest(Quests::Way::FLYING, 1.5f);
  EXPECT_TRUE(quests.changed());
  quests.SaveToPrefs();

  auto again = PlayerQuests::LoadFromPlayerPrefs();
  EXPECT_FALSE(again.changed());
  EXPECT_TRUE(again.IsQuestPassed(0));
  EXPECT_FALSE(again.IsQuestPassed(1));
  EXPECT_EQ(again.GetQuestProgress(1), 2);
  // The key is the id, a dot and the world, which may contain dots itself.
  EXPECT_EQ(again.GetWorldQuestProgress("3.meadow.2"), 5);
  EXPECT_EQ(again.GetQuestCountPassedInWorld("meadow.2"), 1);
  EXPECT_EQ(again.totalWorldQuestPassed(), 1);
  EXPECT_FALSE(again.SetWorldQuestProgress(Wish(3, 5), 6)) << "it was finished before";
  // The saved 1.5 counts on: with 0.4 more it is still below 2.
  EXPECT_EQ(again.CheckIncreaseOfWalkinQuest(Quests::Way::FLYING, 0.4f), 0) << "1.9 of 2";
}

}  // namespace
