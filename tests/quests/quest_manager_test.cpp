/*
 * Reports actions such as jumps, falls, steps and greetings to the game's QuestManager and checks
 * the effects on progress, prizes, markers and the saved text. Tests of global quests compare the
 * progress before and after an action. Tests of world quests often put a single kind into the
 * rules and then roll again, in this order, so that the current quest is known. Time limits are
 * tested by letting game time run with Play::Pass.
 */
#include "quests/quest_manager.h"

#include "combat/strike.h"
#include "crafting/crafting_manager.h"
#include "mobs/pets/pets_list.h"
#include "player/inventory/player_data.h"
#include "ports/soft_currency.h"
#include "quests/quest_markers.h"
#include "quests/quest_targets.h"
#include "tests/worlds/play.h"

namespace {
struct QuestManagerTest : Play::GameTest {
  QuestManager& quests = Common::Managers::Manager::Get<QuestManager>();
  PlayerQuests& progress = PlayerData::get().playerQuests;

  /// Returns the progress of the first unfinished global quest of this type, or -1.
  int Steps(QuestType type) const {
    // Passed quests are skipped, so an action that finishes a quest makes the next call return the
    // progress of the next one of that type, or -1. Differences are meaningful only while the
    // quest stays unfinished.
    for (const Quest& quest : quests.GetQuestList())
      if (quest.type == type && !progress.IsQuestPassed(quest.id))
        return progress.GetQuestProgress(quest.id);
    return -1;
  }
  int Coins() const { return SoftCurrency::get().GetSoftCurrency(); }
};

TEST_F(QuestManagerTest, JumpsFallsAndWalkedDistancesAreCounted) {
  Play::Pass(1.1);
  const int jumps = Steps(QuestType::JumpXTimes);
  quests.OnJump();
  Play::Pass(0.9);
  quests.OnJump();
  EXPECT_EQ(Steps(QuestType::JumpXTimes), jumps + 1) << "jumps within a second count only once";
  // The next jump comes 1.1 seconds after the counted one but 0.2 after the ignored one, so an
  // ignored jump must not restart the wait.
  Play::Pass(0.2);
  quests.OnJump();
  EXPECT_EQ(Steps(QuestType::JumpXTimes), jumps + 2);

  quests.OnFall(5);
  quests.OnFall(3);
  EXPECT_EQ(Steps(QuestType::FallX), 5) << "the deepest fall counts";

  const int walked = Steps(QuestType::WalkDistance);
  // The limit for one step lies between 33 and 33.5. A step over it must not count for the height
  // either, so 55 isn't reached yet.
  quests.OnPlayerWalk({0, 55, 0}, 33.5f, Quests::Way::WALKING);
  EXPECT_EQ(Steps(QuestType::WalkDistance), walked) << "a longer step is a teleport";
  EXPECT_LT(Steps(QuestType::ReachHeight), 55);
  quests.OnPlayerWalk({0, 55.9f, 0}, 33, Quests::Way::WALKING);
  EXPECT_EQ(Steps(QuestType::WalkDistance), walked + 33);
  // The height 55.9 counts as 55: it is cut off, not rounded.
  EXPECT_EQ(Steps(QuestType::ReachHeight), 55);
}

/// A person whom the player had greeted before the quest was given counts, too.
TEST_F(QuestManagerTest, AQuestToTalkToPeopleCountsEachPersonOnlyOnce) {
  QuestKind friendly;
  friendly.questType = QuestType::TalkXPeople;
  friendly.questWeight = 1;
  // Steps grow by req_a with each quest, so zero keeps the successor in the second round at two
  // steps as well.
  friendly.req_a = 0;
  friendly.req_b = 2;
  quests.worldsQuests.rules.kinds = {friendly};
  quests.OnPetHuman(7);
  quests.ReRollWorldQuest();
  for (int round = 0; round < 2; ++round) {
    const Quest quest = quests.GetCurrentWorldQuests().at(0);
    // Four greetings of two people make two steps. The second round repeats them for the
    // successor, which must count both people anew.
    for (int person : {7, 7, 8, 8}) quests.OnPetHuman(person);
    EXPECT_EQ(progress.GetWorldQuestProgress(quest.GenerateWorldId()), 2);
    EXPECT_TRUE(quests.ClaimQuest(quest));
  }
}

/// Ice, for example, is missing in most landscapes.
TEST_F(QuestManagerTest, NoQuestAsksForAResourceThatMostLandscapesLack) {
  constexpr int Wood = 8, Ice = 26;
  const auto resources = QuestTargets::InReach(ParameterType::Resource);
  EXPECT_TRUE(std::ranges::count(resources, Wood));
  EXPECT_FALSE(std::ranges::count(resources, Ice));
}

TEST_F(QuestManagerTest, NoQuestAsksForALockedBlueprint) {
  constexpr int FirstPlan = 16, FourthPlan = 19;
  const auto things = QuestTargets::InReach(ParameterType::Craftable);
  EXPECT_TRUE(std::ranges::count(things, FirstPlan));
  EXPECT_FALSE(std::ranges::count(things, FourthPlan));
}

TEST_F(QuestManagerTest, AQuestsPrizeIsPaidOnlyOnce) {
  const Quest quest = quests.GetCurrentWorldQuests()[0];
  const int before = Coins();
  EXPECT_FALSE(quests.ClaimQuest(quest)) << "it isn't done";
  quests.PassCurrentQuests();
  EXPECT_TRUE(quests.ClaimQuest(quest));
  EXPECT_FALSE(quests.ClaimQuest(quest));
  EXPECT_EQ(Coins(), before + quest.prize);
  EXPECT_TRUE(progress.PrintCurrentWorldQuests().starts_with(quest.GenerateWorldId() + " | {"));
  EXPECT_EQ(quests.GetCurrentWorldQuests().size(), 3u);
}

TEST_F(QuestManagerTest, TheQuestListKeyClaimsAllPrizes) {
  Play::Pass(2);
  Play::Do("hold W 0.1");
  EXPECT_TRUE(progress.HaveToShowOnStart() == false) << "it opened by itself";
  Play::Pass(13);
  const int before = Coins();
  quests.PassCurrentQuests();
  // The prizes are added up before the first key press, because a claim changes the list.
  int prizes = 0;
  for (const Quest& quest : quests.GetCurrentWorldQuests()) prizes += quest.prize;
  for (int i = 0; i < 5; ++i) {
    Play::Do("hold J 0.1");
    Play::Pass(0.5);
  }
  EXPECT_EQ(Coins(), before + prizes);
  // Progress after the screen with the quest list was closed must not throw.
  Play::Worlds().OnReturnToTitleScreen();
  Play::Pass(1);
  quests.PassCurrentQuests();
  EXPECT_EQ(log.find("exception"), std::string::npos);
}

struct TestCreature : engine::Component, QuestCreature {
  DESCRIBE(TestCreature, engine::Component)
  std::string kind;
  bool human = false, tamed = false, ridden = false;
  const std::string& KindName() const override { return kind; }
  bool IsHuman() const override { return human; }
  bool IsTamed() const override { return tamed; }
  bool IsRidden() const override { return ridden; }
};

// Its flags equal those of the untamed sheep, so only IFighting can be what keeps a marker away.
struct TestMonster : TestCreature, IFighting {
  DESCRIBE(TestMonster, TestCreature)
};

TEST_F(QuestManagerTest, CreaturesThatQuestsNeedHaveMarkers) {
  auto make = [] { return &engine::CreateObject("creature").Add<TestCreature>(); };
  TestCreature *sheep = make(), *dog = make(), *farmer = make();
  dog->tamed = farmer->human = true;
  auto& zombie = engine::CreateObject("creature").Add<TestMonster>();
  // Gives one character each for sheep, dog and farmer, in this order: "x--" means that only the
  // sheep has a marker. Each call also checks that the zombie has none.
  auto marked = [&] {
    std::string all;
    EXPECT_FALSE(zombie.Owner().Find("marker")) << "nobody can tame it";
    for (auto* creature : {sheep, dog, farmer}) all += creature->Owner().Find("marker") ? 'x' : '-';
    return all;
  };
  auto markedFor = [&](QuestType type) {
    QuestKind kind;
    kind.questType = type;
    kind.questWeight = 1;
    quests.worldsQuests.rules.kinds = {kind};
    quests.ReRollWorldQuest();
    return marked();
  };
  EXPECT_EQ(marked(), "---");
  EXPECT_EQ(markedFor(QuestType::Tame), "x--");
  EXPECT_EQ(markedFor(QuestType::ChatXPeople), "--x");
  sheep->kind = "Sheep";
  quests.worldsQuests.rules.animals = [] { return std::vector<std::string>{"Sheep"}; };
  EXPECT_EQ(markedFor(QuestType::TameOfX), "x--");
  const Quest quest = quests.GetCurrentWorldQuests()[0];
  EXPECT_EQ(QuestManager::GetTargetName(quest), PetsList::TitleOf("Sheep"));
  EXPECT_EQ(quests.GetImageFor(quest), MobsContainer::GetMobSprite("Sheep"));
  EXPECT_EQ(markedFor(QuestType::PetXTimes), "x--") << "strokes of a tame animal don't count";
  for (bool ridden : {true, false}) {
    sheep->ridden = ridden;
    // Setting the field tells nobody, so the marker has to be updated by hand.
    QuestMarkers::HandleMobIndicator(*sheep);
    EXPECT_EQ(marked(), ridden ? "---" : "x--");
  }
  quests.OnPetThePet();
  EXPECT_EQ(marked(), "---") << "it is done";
  // The switch is for animals only: the farmer still gets his marker for the chat quest.
  quests.allowIndicatorsForAnimals = false;
  EXPECT_EQ(markedFor(QuestType::PetXTimes), "---");
  EXPECT_EQ(markedFor(QuestType::ChatXTimes), "--x");
}

TEST_F(QuestManagerTest, APrizeCanBeDroppedAsResourcePickups) {
  const auto& pickups = *engine::FindFirst<Pickups>();
  const std::size_t before = pickups.Count();
  WorldsQuests::SpawnResources({0, 90, 0}, 3);
  EXPECT_EQ(pickups.Count(), before + 3);
}

TEST_F(QuestManagerTest, WalkedDistanceIsSavedOnlyWhenTheStoreIsWritten) {
  quests.OnBlockDestroyed(1);
  // The flush brings the stored text up to date with the broken block, so the later difference
  // comes from walking.
  ASSERT_TRUE(engine::Store::Flush());
  const std::string before = engine::Store::GetText("player.quests");
  // A hundred steps of 0.3 add about 30 to the distance, which must stay in memory until the store
  // is written.
  for (int i = 0; i < 100; ++i) quests.OnPlayerWalk({0, 20, 0}, 0.3f, Quests::Way::WALKING);
  EXPECT_EQ(engine::Store::GetText("player.quests"), before);
  Play::Pass(3.1);
  EXPECT_NE(engine::Store::GetText("player.quests"), before);
}

}  // namespace
