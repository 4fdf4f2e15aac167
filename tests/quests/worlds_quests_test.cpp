/*
 * Tests WorldsQuests by itself: the fixture supplies the kinds of quests, their possible targets
 * and the limit per world, so no landscape is needed. Loading a world takes up its stored quests,
 * removes those that have become impossible unless they are done, and fills the list with up to
 * three quests of different types. The rules are asked anew at each load, so a test changes the
 * data behind them and loads again. Progress is kept apart from the list, in PlayerData.
 */
#include "quests/worlds_quests.h"

#include <algorithm>
#include <set>

#include "engine/store/store.h"
#include "player/inventory/player_data.h"
#include "tests/engine/fixture.h"

namespace {
struct WorldQuests : EngineTest {
  WorldQuests() {
    // The functions read blocks and limit through this, so a test can change either field later.
    // Targets other than blocks come out empty, which rules out quests such as CollectResourcesX.
    quests.rules = {{Kind(QuestType::WalkDistance), Kind(QuestType::JumpXTimes),
                     Kind(QuestType::DestroyX), Kind(QuestType::PlaceBlocksX)},
                    [this](ParameterType type) {
                      return type == ParameterType::Block ? blocks : std::vector<int>();
                    },
                    [this](const std::string&) { return limit; }};
  }
  static QuestKind Kind(QuestType type, float weight = 1) {
    QuestKind kind;
    kind.questType = type;
    kind.questWeight = weight;
    // Steps are req_b plus req_a times the quest's number, and prizes follow the same pattern.
    // Number 0 needs 5 steps for a prize of 100, number 3 needs 11 for 130.
    kind.req_a = 2;
    kind.req_b = 5;
    kind.prize_a = 10;
    kind.prize_b = 100;
    return kind;
  }
  std::set<QuestType> Types() const {
    std::set<QuestType> types;
    for (const Quest& quest : quests.GetCurrentQuests()) types.insert(quest.type);
    return types;
  }
  void Finish(const Quest& quest) {
    PlayerData::get().playerQuests.SetWorldQuestProgress(quest, quest.stepsNeeded);
  }

  std::vector<int> blocks{12, 14};
  int limit = 1000;
  WorldsQuests quests;
};

TEST_F(WorldQuests, ThreeDifferentQuestsAreActiveAndNewOnesTakeMoreSteps) {
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(Types().size(), 3u);
  for (int i = 0; i < 3; ++i) {
    const Quest& quest = quests.GetCurrentQuests()[i];
    EXPECT_EQ(quest.stepsNeeded, 5 + 2 * i);
    EXPECT_EQ(quest.prize, 100 + 10 * i);
  }
  const Quest first = quests.GetCurrentQuests()[0];
  quests.Replace(first);
  EXPECT_EQ(Types().size(), 3u);
  EXPECT_EQ(quests.GetCurrentQuests()[2].stepsNeeded, 11);
  EXPECT_EQ(quests.GetCurrentQuests()[2].id, first.id + 3) << "ids are never reused";
}

TEST_F(WorldQuests, QuestStepsStopGrowingAtTheirMaximum) {
  quests.rules.kinds = {Kind(QuestType::XCollectionPoints)};
  quests.rules.kinds[0].req_most = 8;
  quests.LoadQuestListForWorld("a");
  // Numbers 0 to 3 would need 5, 7, 9 and 11 steps; req_most cuts the last two to 8.
  for (int steps : {5, 7, 8, 8}) {
    const Quest quest = quests.GetCurrentQuests().at(0);
    EXPECT_EQ(quest.stepsNeeded, steps);
    quests.Replace(quest);
  }
}

TEST_F(WorldQuests, EachWorldKeepsItsOwnQuests) {
  quests.LoadQuestListForWorld("a");
  std::vector<std::string> before;
  for (const Quest& quest : quests.GetCurrentQuests()) before.push_back(quest.GenerateWorldId());
  quests.LoadQuestListForWorld("b");
  // World a took the ids 0 to 2. The count goes on in world b, so ids differ even between worlds.
  EXPECT_EQ(quests.GetCurrentQuests()[0].GenerateWorldId(), "3.b");
  quests.LoadQuestListForWorld("a");
  for (int i = 0; i < 3; ++i) EXPECT_EQ(quests.GetCurrentQuests()[i].GenerateWorldId(), before[i]);
}

TEST_F(WorldQuests, QuestsThatBecomeImpossibleAreReplaced) {
  quests.rules.kinds = {Kind(QuestType::PlaceBlocksX), Kind(QuestType::CollectResourcesX),
                        Kind(QuestType::UnlockBlocks, 0)};
  // Only PlaceBlocksX is left: resources have no targets, and a kind of weight 0 is never drawn.
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(Types(), std::set{QuestType::PlaceBlocksX}) << "nothing can be gathered";
  const int target = quests.GetCurrentQuests()[0].Target();
  EXPECT_TRUE(std::ranges::count(blocks, target));

  // A quest whose block no longer exists is replaced, unless it is done already.
  blocks = {30};
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(quests.GetCurrentQuests().size(), 1u);
  EXPECT_EQ(quests.GetCurrentQuests()[0].Target(), 30);
  Finish(quests.GetCurrentQuests()[0]);
  blocks.clear();
  quests.LoadQuestListForWorld("a");
  EXPECT_EQ(quests.GetCurrentQuests().size(), 1u);

  quests.rules.kinds.clear();
  quests.LoadQuestListForWorld("b");
  EXPECT_TRUE(quests.GetCurrentQuests().empty());
}

TEST_F(WorldQuests, StoredQuestsOfUnknownTypeAreDropped) {
  engine::Store::Set("quest.list.a", std::string(R"([{"id": 5, "type": {"value__": 9999}},
      {"id": 6, "type": {"value__": 35}, "stepsNeeded": 3}])"));
  // No quest type has the number 9999, so that entry goes. The quest with id 6 moves to the front,
  // and two new ones fill the list.
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(quests.GetCurrentQuests().size(), 3u);
  EXPECT_EQ(quests.GetCurrentQuests()[0].id, 6);
  EXPECT_FALSE(Types().contains(QuestType::None));
  EXPECT_EQ(quests.GetCurrentQuests()[1].questQueueNumber, 0) << "the list didn't know its number";
}

TEST_F(WorldQuests, AWorldGetsNoNewQuestsOnceItsLimitIsReached) {
  limit = 2;
  quests.LoadQuestListForWorld("a");
  for (int i = 0; i < 2; ++i) {
    const Quest quest = quests.GetCurrentQuests()[0];
    Finish(quest);
    quests.Replace(quest);
  }
  EXPECT_EQ(quests.GetCurrentQuests().size(), 2u);
}

TEST_F(WorldQuests, DownloadedSettingsCanOverrideAWorldsQuests) {
  quests.model = *Common::Utils::JSONHelper::Deserialize<QuestsModel>(std::string_view(R"({
      "questList": {"PlaceBlocksX": {"req_a": 1, "req_b": 70, "prize_a": 0, "prize_b": 7}},
      "questDistribution": {"a": {"PlaceBlocksX": 2.5, "JumpXTimes": 0, "Tame": 9}},
      "questParams": [{"world_id": "a", "blocks_list": "14, 99"}]})"));
  // World a gets its own weights: JumpXTimes has 0 and kinds without a weight drop out, which
  // leaves PlaceBlocksX. Of the listed blocks 14 and 99 only 14 is in reach. World b has no entry
  // and still gets three quests.
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(quests.GetCurrentQuests().size(), 1u) << "the rules have no kind for taming";
  const Quest& quest = quests.GetCurrentQuests()[0];
  EXPECT_EQ(quest.Target(), 14);
  EXPECT_EQ(quest.stepsNeeded, 70);
  EXPECT_EQ(quest.prize, 7);
  quests.LoadQuestListForWorld("b");
  EXPECT_EQ(quests.GetCurrentQuests().size(), 3u);
}

TEST_F(WorldQuests, DownloadedSettingsCanLimitTheAnimalsThatQuestsAskFor) {
  quests.rules.kinds = {Kind(QuestType::TameOfX)};
  quests.rules.animals = [] { return std::vector<std::string>{"Sheep", "Dog", "Fox"}; };
  quests.model = *Common::Utils::JSONHelper::Deserialize<QuestsModel>(
      std::string_view(R"({"questParams": [{"world_id": "a", "animals": ["Penguin", "Fox"]}]})"));
  quests.LoadQuestListForWorld("a");
  // Of Penguin and Fox only Fox is among the rules' animals. The target is drawn at random, so one
  // list would prove little.
  for (int i = 0; i < 20; ++i) {
    quests.GenerateNewQuestList();
    EXPECT_EQ(quests.GetCurrentQuests().at(0).paramatersString.at(0), "Fox")
        << "the world has no penguins";
  }
}

/// Such quests are "drive a vehicle" or "fish from a boat".
TEST_F(WorldQuests, AQuestCanRequireACertainKindOfCraftedItem) {
  QuestKind kind = Kind(QuestType::VehicleDistance);
  kind.craftableObjectTypes = {"Boat"};
  std::vector<int> boats{504};
  quests.rules.kinds = {kind};
  quests.rules.targets = [](ParameterType type) {
    return type == ParameterType::Craftable ? std::vector{496, 504} : std::vector<int>();
  };
  quests.rules.keepSuiting = [&](const QuestKind&, std::vector<int>& craftables) {
    // The list is edited in place, and boats is read by reference, so clearing it later makes the
    // stored quest impossible at the next load.
    std::erase_if(craftables, [&](int id) { return !std::ranges::count(boats, id); });
  };
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(quests.GetCurrentQuests().size(), 1u);
  EXPECT_EQ(quests.GetCurrentQuests()[0].Target(), 504);
  boats.clear();
  quests.LoadQuestListForWorld("a");
  EXPECT_TRUE(quests.GetCurrentQuests().empty()) << "there is no boat to be made any more";
}

/// For example, no quest may ask for more new clothes than the player doesn't own yet.
TEST_F(WorldQuests, NoQuestAsksForMoreStepsThanThePlayerCanStillDo) {
  int left = 5;
  quests.rules.kinds = {Kind(QuestType::BuyXClothes)};
  quests.rules.stepsLeft = [&](QuestType) { return left; };
  quests.LoadQuestListForWorld("a");
  ASSERT_EQ(quests.GetCurrentQuests().size(), 1u);
  PlayerData::get().playerQuests.SetWorldQuestProgress(quests.GetCurrentQuests()[0], 2);
  left = 3;
  quests.LoadQuestListForWorld("a");
  EXPECT_EQ(quests.GetCurrentQuests().size(), 1u) << "two of the five steps are done already";
  // The quest still needs 5 - 2 = 3 steps, more than 2, so it goes. A new one would need at least
  // five and can't be given either.
  left = 2;  // the player got one piece as a gift
  quests.LoadQuestListForWorld("a");
  EXPECT_TRUE(quests.GetCurrentQuests().empty());
}

/// A type with twice the weight must be drawn twice as often.
TEST_F(WorldQuests, QuestTypesAreDrawnByTheirWeights) {
  quests.rules.kinds = {Kind(QuestType::WalkDistance, 2), Kind(QuestType::JumpXTimes),
                        Kind(QuestType::DestroyX)};
  std::map<QuestType, int> first;
  quests.LoadQuestListForWorld("a");
  for (int i = 0; i < 2000; ++i) {
    quests.GenerateNewQuestList();
    ++first[quests.GetCurrentQuests()[0].type];
  }
  // The weights 2, 1 and 1 give WalkDistance half of the 2000 first places and JumpXTimes a
  // quarter. Only first places are counted, because all three types appear in each list. The
  // margins are about five standard deviations, so chance alone hardly ever fails the test.
  EXPECT_NEAR(first[QuestType::WalkDistance], 1000, 120);
  EXPECT_NEAR(first[QuestType::JumpXTimes], 500, 100);
}

}  // namespace
