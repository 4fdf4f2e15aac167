// The states of an adventure quest, its reward, and how it is saved.
#include "engine/store/store.h"
#include "player/inventory/player_data.h"
#include "quests/adventure/quests_data.h"
#include "tests/engine/fixture.h"

namespace {
using namespace QuestSystems::Adventure;
using enum EQuestState;
namespace Store = engine::Store;

// Drives single quests and whole quest lists directly, without dialogues or a running world. The
// inventory decides how far an accepted quest has come, UpdateState acts on that and pays the
// reward, and QuestsData keeps the progress in the store and joins it with fresh definitions.
// Inventory and store are shared within a test, so the cases of a loop have to set their own
// starting amounts.
constexpr int Clay = 7, Gift = 21;

struct AdventureQuestData : EngineTest {
  static PlayerItems& Items() { return PlayerData::get().playerItems; }
  // By default the quest asks for 3 clay and pays 2 gifts. The state isn't set, so it starts as a
  // quest the player hasn't accepted.
  static QuestDataItem MakeQuest(int id, const std::string& name = "clay") {
    QuestDataItem quest;
    quest.questId = id;
    quest.questName = name;
    quest.requirement = {Clay, 3};
    quest.reward = {ERewardType::ItemReward, Gift, 2};
    return quest;
  }
};

TEST_F(AdventureQuestData, QuestStateFollowsTheResourcesInTheInventory) {
  struct Case {
    EQuestState before;
    int clay;
    EQuestState after;
  };
  // With 3 clay required, 0 gives notDone, 2 partiallyDone and 3 done. Progress can also be lost,
  // as the fourth case shows, while the last three states ignore the inventory.
  for (auto [before, clay, after] : std::vector<Case>{{started, 0, notDone},
                                                      {notDone, 2, partiallyDone},
                                                      {partiallyDone, 3, done},
                                                      {done, 0, notDone},
                                                      {disabled, 3, disabled},
                                                      {notStarted, 3, notStarted},
                                                      {afterDone, 0, afterDone}}) {
    QuestDataItem quest = MakeQuest(0);
    quest.questState = before;
    // Adds the difference to what the previous case left, so the count is exact: going from 3 to 0
    // adds -3.
    Items().AddResource(Clay, clay - Items().GetResourcesCount(Clay));
    quest.CheckRequirements();
    EXPECT_EQ(quest.questState, after) << engine::NameOf(before) << " with " << clay;
  }
}

TEST_F(AdventureQuestData, ResourcesAreExchangedForTheRewardOnlyOnce) {
  QuestDataItem quest = MakeQuest(0);
  Items().AddResource(Clay, 5);
  quest.UpdateState();
  EXPECT_EQ(quest.questState, started) << "the first talk only tells of it";
  EXPECT_EQ(Items().GetResourcesCount(Clay), 5);
  // The first round takes 3 of the 5 clay and pays 2 gifts. The second finds the quest in
  // afterDone and must change nothing.
  for (int talk = 0; talk < 2; ++talk) {
    quest.UpdateState();
    EXPECT_EQ(quest.questState, afterDone);
    EXPECT_EQ(Items().GetResourcesCount(Clay), 2);
    EXPECT_EQ(Items().GetResourcesCount(Gift), 2);
  }
}

TEST_F(AdventureQuestData, ATalkOnlyQuestGivesItsItemDirectly) {
  QuestDataItem talk = MakeQuest(0);
  talk.requirement.requirementItemId = RequirementBase::TalkOnly;
  talk.GivePlayeritem(57);
  EXPECT_EQ(Items().GetResourcesCount(57), 1);
  // This quest requires clay, so the same call gives nothing.
  MakeQuest(1).GivePlayeritem(58);
  EXPECT_EQ(Items().GetResourcesCount(58), 0) << "it is only named";
}

TEST_F(AdventureQuestData, NoRewardIsPaidIfTheResourcesAreGone) {
  QuestDataItem quest = MakeQuest(0);
  // The state claims more than the inventory holds. UpdateState has to count again before it pays,
  // and 2 of 3 clay brings the quest back to partiallyDone.
  quest.questState = done;
  Items().AddResource(Clay, 2);
  quest.UpdateState();
  EXPECT_EQ(quest.questState, partiallyDone);
  EXPECT_EQ(Items().GetResourcesCount(Clay), 2);
  EXPECT_EQ(Items().GetResourcesCount(Gift), 0);
}

TEST_F(AdventureQuestData, SavedQuestsAreMergedWithTheirDefinitions) {
  QuestsData first;
  first.Merge({MakeQuest(4, "\"clay\""), MakeQuest(2)});
  first.GetQuest(4)->questState = partiallyDone;
  first.GetQuest(4)->currentLine = 7;
  first.GetQuest(4)->reward.playerInformedOfReward = true;
  first.Save();
  // The store holds an array of strings, each a JSON object of its own, which is why the quotes
  // are escaped twice. The requirement is written empty and the current line is left out, so
  // neither can be restored from the store alone.
  EXPECT_EQ(Store::GetText("adventureQuestData"),
            R"(["{\"questId\":4,\"questName\":\"\\\"clay\\\"\",\"questState\":4,\"maxSteps\":1,)"
            R"(\"requirement\":{},\"reward\":{\"rewardType\":1,\"rewardId\":21,\"rewardCount\":2,)"
            R"(\"playerInformedOfReward\":true}}",)"
            R"("{\"questId\":2,\"questName\":\"clay\",\"questState\":1,\"maxSteps\":1,)"
            R"(\"requirement\":{},\"reward\":{\"rewardType\":1,\"rewardId\":21,\"rewardCount\":2,)"
            R"(\"playerInformedOfReward\":false}}"])");

  QuestsData again;
  EXPECT_EQ(again.GetQuest(4)->questState, partiallyDone);
  EXPECT_EQ(again.GetQuest(4)->currentLine, 0);
  EXPECT_EQ(again.GetQuest(4)->requirement.requirementQty, 0);
  // For a known id the saved state wins, while name, requirement and reward come from the
  // definition. That also resets playerInformedOfReward to false. An id that wasn't saved is
  // added.
  again.Merge({MakeQuest(4, "pots"), MakeQuest(9)});
  EXPECT_EQ(again.GetQuest(4)->questState, partiallyDone);
  EXPECT_EQ(again.GetQuest(4)->questName, "pots");
  EXPECT_EQ(again.GetQuest(4)->requirement.requirementQty, 3);
  EXPECT_FALSE(again.GetQuest(4)->reward.playerInformedOfReward);
  EXPECT_TRUE(again.GetQuest(9));

  again.Clear();
  EXPECT_FALSE(Store::Has("adventureQuestData"));
  // A new list reads the store again, so this proves that Clear emptied the stored data too.
  EXPECT_TRUE(QuestsData().quests().empty());
}

TEST_F(AdventureQuestData, AnUnreadableSavedQuestDoesntBlockOthers) {
  // The first entry has an array where the id should be a number. Each quest is a separate string,
  // so the second can still be read.
  Store::Set("adventureQuestData", std::string(R"(["{\"questId\":[]}","{\"questId\":3}"])"));
  QuestsData quests;
  EXPECT_EQ(quests.quests().size(), 1u);
  EXPECT_TRUE(quests.GetQuest(3));
  EXPECT_NE(log.find("can't be read"), std::string::npos);
}

TEST_F(AdventureQuestData, NewQuestsGetTheLowestFreeId) {
  for (const auto& [taken, next] : std::vector<std::pair<std::vector<int>, int>>{
           {{}, 0}, {{0, 1, 2}, 3}, {{0, 1, 3}, 2}, {{1}, 0}}) {
    QuestsData quests;
    for (int id : taken) EXPECT_TRUE(quests.AddNewQuest(MakeQuest(id)));
    // An id of -1 asks for a free one, and gaps are filled first: with 0, 1 and 3 taken it becomes
    // 2.
    EXPECT_TRUE(quests.AddNewQuest(MakeQuest(-1)));
    EXPECT_TRUE(quests.GetQuest(next));
    // The id was handed out just now, so a second quest with it is refused and logged.
    EXPECT_FALSE(quests.AddNewQuest(MakeQuest(next)));
  }
  EXPECT_NE(log.find("Duplicate id"), std::string::npos);
}

TEST_F(AdventureQuestData, OnlyAcceptedQuestsForAResourceAreListed) {
  QuestsData quests;
  quests.Merge({MakeQuest(0), MakeQuest(1), MakeQuest(2), MakeQuest(3)});
  quests.GetQuest(1)->questState = started;
  quests.GetQuest(2)->questState = afterDone;
  quests.GetQuest(3)->questState = started;
  quests.GetQuest(3)->requirement.requirementItemId = RequirementBase::TalkOnly;
  std::vector<int> ids;
  // Quest 0 was never accepted and quest 3 needs no resource, so both are left out. Quest 2 is
  // listed although it is already finished.
  for (const auto& quest : quests.GetActiveQuests()) ids.push_back(quest.questId);
  EXPECT_EQ(ids, (std::vector{1, 2}));
}

TEST_F(AdventureQuestData, DeveloperFunctionsAdvanceAndLogQuests) {
  QuestsData quests;
  quests.Merge({MakeQuest(4, "potter")});
  // Six steps take the new quest through its states as far as disabled, whatever the inventory
  // holds.
  for (int i = 0; i < 6; ++i) quests.GetQuest(4)->ForceNewState();
  quests.DebugQuestData();
  EXPECT_NE(log.find("questId: 4(potter), current state: disabled"), log.npos) << log;
}

}  // namespace
