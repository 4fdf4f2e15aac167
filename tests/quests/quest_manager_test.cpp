#include "quests/quest_manager.h"

#include "economy/soft_currency.h"
#include "player/inventory/player_data.h"
#include "tests/worlds/play.h"

namespace {
struct QuestsInPlay : Play::GameTest {
  QuestManager& quests = Common::Managers::Manager::Get<QuestManager>();
  PlayerQuests& progress = PlayerData::get().playerQuests;

  /// Of the first global quest of the kind that isn't passed yet.
  int Steps(QuestType type) const {
    for (const Quest& quest : quests.GetQuestList())
      if (quest.type == type && !progress.IsQuestPassed(quest.id))
        return progress.GetQuestProgress(quest.id);
    return -1;
  }
  int Coins() const { return SoftCurrency::get().GetSoftCurrency(); }
};

TEST_F(QuestsInPlay, CountWhatThePlayerDoes) {
  Play::Pass(1.1);
  const int jumps = Steps(QuestType::JumpXTimes);
  quests.OnJump();
  Play::Pass(0.9);
  quests.OnJump();
  EXPECT_EQ(Steps(QuestType::JumpXTimes), jumps + 1) << "hopping on the spot counts no faster";
  Play::Pass(0.2);
  quests.OnJump();
  EXPECT_EQ(Steps(QuestType::JumpXTimes), jumps + 2);

  quests.OnFall(5);
  quests.OnFall(3);
  EXPECT_EQ(Steps(QuestType::FallX), 5) << "the deepest counts";

  const int walked = Steps(QuestType::WalkDistance);
  quests.OnPlayerWalk({0, 55, 0}, 33.5f, Quests::Way::WALKING);
  EXPECT_EQ(Steps(QuestType::WalkDistance), walked) << "he was put there";
  EXPECT_LT(Steps(QuestType::ReachHeight), 55);
  quests.OnPlayerWalk({0, 55.9f, 0}, 33, Quests::Way::WALKING);
  EXPECT_EQ(Steps(QuestType::WalkDistance), walked + 33);
  EXPECT_EQ(Steps(QuestType::ReachHeight), 55);
}

TEST_F(QuestsInPlay, WishesArePaidOnce) {
  const Quest wish = quests.GetCurrentWorldQuests()[0];
  const int before = Coins();
  EXPECT_FALSE(quests.ClaimQuest(wish)) << "it isn't done";
  quests.PassCurrentQuests();
  EXPECT_TRUE(quests.ClaimQuest(wish));
  EXPECT_FALSE(quests.ClaimQuest(wish));
  EXPECT_EQ(Coins(), before + wish.prize);
  EXPECT_EQ(quests.GetCurrentWorldQuests().size(), 3u);
}

TEST_F(QuestsInPlay, TheDrawerPaysWhatItShowsAndClosesAgain) {
  Play::Pass(2);
  EXPECT_TRUE(progress.HaveToShowOnStart() == false) << "it opened by itself";
  Play::Pass(13);
  const int before = Coins();
  quests.PassCurrentQuests();
  int prizes = 0;
  for (const Quest& quest : quests.GetCurrentWorldQuests()) prizes += quest.prize;
  for (int i = 0; i < 5; ++i) {
    Play::Do("hold J 0.1");
    Play::Pass(0.5);
  }
  EXPECT_EQ(Coins(), before + prizes);
  // The next progress finds no drawer.
  Play::Worlds().OnReturnToTitleScreen();
  Play::Pass(1);
  quests.PassCurrentQuests();
  EXPECT_EQ(log.find("exception"), std::string::npos);
}

TEST_F(QuestsInPlay, WalkingStoresNothingUntilTheStoreWrites) {
  quests.OnBlockDestroyed(1);
  ASSERT_TRUE(engine::Store::Flush());
  const std::string before = engine::Store::GetText("player.quests");
  for (int i = 0; i < 100; ++i) quests.OnPlayerWalk({0, 20, 0}, 0.3f, Quests::Way::WALKING);
  EXPECT_EQ(engine::Store::GetText("player.quests"), before);
  Play::Pass(3.1);
  EXPECT_NE(engine::Store::GetText("player.quests"), before);
}

}  // namespace
