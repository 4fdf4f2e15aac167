/*
 * Checks how progress becomes points, ranks and stored scores. The fixture adds the managers and
 * replaces the rank tables with tiny ones before Start(). The tests then feed progress through
 * Increase() and call Init() again to read what the store holds.
 */
#include "combat/survival/survival_rank_manager.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "screens/popups/toast_manager.h"
#include "tests/framework/services.h"

namespace {
using Common::Managers::SurvivalRankManager;

struct Ranks : ServicesTest {
  Ranks() {
    Add<Common::Managers::TranslationsManager>();
    Add<Common::Managers::StatsManager>();
    Add<ToastManager>();
    ranks.rankConfigs = {
        {.name = "Kill", .stepRequirements = 3, .maxSteps = 2, .pointsPerStep = 10},
        {.name = "Days",
         .hasSteps = false,
         .pointsPerStep = 0.5f,
         .affectsRank = false,
         .clearOnDead = true}};
    ranks.ranks = {{"Guest", 0}, {"Guard", 10}, {"Hero", 20}};
    Start();
  }
  SurvivalRankManager& ranks = Add<SurvivalRankManager>();
};

TEST_F(Ranks, PointsDecideTheRank) {
  // Kills add up over the rows: 2, 3, 6, 15. Three make a step of 10 points, and maxSteps stops
  // the sum at 20. The last column is the next rank's threshold, not the points still missing, and
  // -1 at the top rank.
  const struct {
    float kills, points;
    const char* rank;
    float pointsToNextRank;
  } steps[] = {{2, 0, "Guest", 10}, {1, 10, "Guard", 20}, {3, 20, "Hero", -1}, {9, 20, "Hero", -1}};
  for (const auto& step : steps) {
    EXPECT_TRUE(ranks.Increase("Kill", step.kills));
    EXPECT_EQ(ranks.currentPoints(), step.points);
    EXPECT_EQ(ranks.rankName(), step.rank);
    EXPECT_EQ(ranks.pointsToNextRank(), step.pointsToNextRank);
  }
  EXPECT_FALSE(ranks.Increase("Sleep", 1));
}

TEST_F(Ranks, TheStoredRankIsLoadedOnlyIfTheSettingsAllowIt) {
  engine::Store::Set("survival.rank.Kill", 3.0f);
  ranks.retainScoreInPrefs = false;
  ranks.Init();
  EXPECT_EQ(ranks.rankName(), "Guest");
  ranks.retainScoreInPrefs = true;
  ranks.Init();
  EXPECT_EQ(ranks.rankName(), "Guard");
}

TEST_F(Ranks, DeathKeepsTheRankAndTheLastScore) {
  ranks.Increase("Kill", 3);
  ranks.Increase("Days", 5);
  ranks.PlayerDie();
  // 10 for the kills and 5 * 0.5 for the days make 12.5, cut to 12. Days don't affect the rank, so
  // the leaderboard gets 10.
  EXPECT_EQ(ranks.LastPoints(), 12);
  EXPECT_EQ(ranks.leaderboardPoints(), 10);
  ranks.rankConfigs[0].progress = 0;
  ranks.Init();
  EXPECT_EQ(ranks.leaderboardPoints(), 10) << "the stored progress";
  EXPECT_EQ(ranks.rankName(), "Guard");
}
}  // namespace
