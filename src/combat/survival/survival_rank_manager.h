#pragma once

#include "framework/managers/manager.h"
#include "ports/quest_type.h"
#include "ports/survival.h"

/// A scoring category of the survival mode, such as kills or finished quests.
struct SurvivalRankConfig {
  std::string name = "Default name";  // the scoring category's id in Increase and in its save key
  bool hasSteps = true;
  float stepRequirements = 1;  // the progress in this category that counts as one scoring step
  int maxSteps = 1;
  float pointsPerStep = 1;  // points per scoring step, or per unit of progress if hasSteps is false
  bool isRelatedToQuest = true;
  /// The type of quest that progress in this category also advances, if isRelatedToQuest.
  QuestType questType = QuestType::None;
  bool affectsLeaderboard = true, affectsRank = true;
  bool clearOnDead = false;
  DESCRIBE(SurvivalRankConfig, void, name, hasSteps, stepRequirements, maxSteps, pointsPerStep,
           isRelatedToQuest, questType, affectsLeaderboard, affectsRank, clearOnDead)

  float progress = 0;

  int CalcStep() const;
  float Points() const { return pointsPerStep * (hasSteps ? float(CalcStep()) : progress); }
  float RankPoints() const { return affectsRank ? Points() : 0; }
  float LeaderboardPoints() const { return affectsLeaderboard ? Points() : 0; }
};

namespace Common::Managers {

/// Adds the points of all categories up into a rank and a score. Both are shared by all worlds, and
/// the rank never falls while the game runs.
class SurvivalRankManager : public Manager, public SurvivalScore {
 public:
  struct Rank {
    std::string name;
    float pointsRequirements = 0;
    DESCRIBE(Rank, void, name, pointsRequirements)
  };

  bool hasPauseUI = false;  // true gives the pause menu a tab that shows the ranks
  std::vector<SurvivalRankConfig> rankConfigs;
  std::vector<Rank> ranks;        // the lowest one first
  std::string key = "rank.name";  // the prefix of the ranks' translation keys: rank.name.0
  float leaderboardMultiplier = 1;
  bool retainScoreInPrefs = true;  // if false, every run of the game starts with no survival points
  DESCRIBE(SurvivalRankManager, Manager, hasPauseUI, rankConfigs, ranks, key, leaderboardMultiplier,
           retainScoreInPrefs)

  /// Adds progress to the category of that name. Returns false if there is none.
  bool Increase(std::string_view name, float value);
  void PlayerDie();
  /// The progress of the category of that name; 0 if there is none.
  float Progress(std::string_view name) const;

  std::optional<float> leaderboardPoints() override;
  int LastPoints() const { return lastPoints_; }  // the score at the last death
  float currentPoints() const;                    // the points that decide the rank
  int currentRankIndex() const { return currentRankIndex_; }
  std::string rankName() const { return RankName(currentRankIndex_); }
  /// The translated name of a rank; empty for an invalid index.
  std::string RankName(int index) const;
  /// The total points that the next rank needs; -1 at the highest rank.
  float pointsToNextRank() const;

  void Init() override;

 private:
  static std::string GetConfigKey(const SurvivalRankConfig& config);
  void CalcRank(bool doToast);

  int currentRankIndex_ = 0, lastPoints_ = 0;
};

}  // namespace Common::Managers
