#pragma once

#include "framework/managers/manager.h"
#include "ports/quest_type.h"
#include "ports/survival.h"

/// Something that counts in survival: enemies beaten, wishes fulfilled.
struct SurvivalRankConfig {
  std::string name = "Default name";  // by which it is told, and stored
  bool hasSteps = true;
  float stepRequirements = 1;  // progress for a step
  int maxSteps = 1;
  float pointsPerStep = 1;  // without steps: for each unit of progress
  bool isRelatedToQuest = true;
  QuestType questType = QuestType::None;  // goes on with it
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

/// Adds up what the player achieves in survival: points for a ladder of ranks, which he never
/// climbs down while the game runs, and a score.
class SurvivalRankManager : public Manager, public SurvivalScore {
 public:
  struct Rank {
    std::string name;
    float pointsRequirements = 0;
    DESCRIBE(Rank, void, name, pointsRequirements)
  };

  bool hasPauseUI = false;  // the menu has a panel of them
  std::vector<SurvivalRankConfig> rankConfigs;
  std::vector<Rank> ranks;        // the lowest one first
  std::string key = "rank.name";  // of their translations: rank.name.0
  float leaderboardMultiplier = 1;
  bool retainScoreInPrefs = true;  // false starts every run of the game with no points
  DESCRIBE(SurvivalRankManager, Manager, hasPauseUI, rankConfigs, ranks, key, leaderboardMultiplier,
           retainScoreInPrefs)

  /// False if nothing of that name counts.
  bool Increase(std::string_view name, float value);
  void PlayerDie();
  /// Of what has that name; 0 if nothing has.
  float Progress(std::string_view name) const;

  std::optional<float> leaderboardPoints() override;
  int LastPoints() const { return lastPoints_; }  // the score at the last death
  float currentPoints() const;                    // for the rank
  int currentRankIndex() const { return currentRankIndex_; }
  std::string rankName() const { return RankName(currentRankIndex_); }
  /// Translated.
  std::string RankName(int index) const;
  /// What the next rank asks for; -1 on the last one.
  float pointsToNextRank() const;

  void Init() override;

 private:
  static std::string GetConfigKey(const SurvivalRankConfig& config);
  void CalcRank(bool doToast);

  int currentRankIndex_ = 0, lastPoints_ = 0;
};

}  // namespace Common::Managers
