#pragma once

#include <map>

#include "engine/core/event.h"
#include "framework/managers/manager.h"

namespace Gameplay {

/// Stores the player's progress with each achievement, in percent. Their names are in
/// content/achievements/; see player/progress/achievements.h.
class AchievementsManager : public Common::Managers::Manager {
 public:
  /// Ties one of the game's achievements to its id in a platform's achievement service.
  struct AchievementSetting {
    std::string description;              // a note for developers who edit the scene
    std::string achievementId, commonId;  // the platform's id, and the game's
    DESCRIBE(AchievementSetting, void, description, achievementId, commonId)
  };
  std::vector<AchievementSetting> achievementSettings;
  DESCRIBE(AchievementsManager, Manager, achievementSettings)

  /// Indexes `achievementSettings` by `commonId`. Throws if two have the same one.
  void Init() override;
  void Report(const std::string& id, int percent);
  int Progress(const std::string& id) const;
  bool IsReached(const std::string& id) const { return Progress(id) >= 100; }

  /// Raised with the id when an achievement first reaches 100 percent.
  engine::Event<const std::string&> reached;
  /// Raised with the platform's id and the percentage when an achievement that has such an id
  /// advances.
  engine::Event<const std::string&, int> advancedOnPlatform;

 private:
  std::map<std::string, std::string> achievementDict_;  // the platform's ids, by the game's
};

}  // namespace Gameplay

/// Reports the achievements that belong to its object, such as a thing that can be crafted.
class AchievementReporter : public engine::Component {
 public:
  struct AchievementConfig {
    std::string commonAchievementID;
    int achievementProgress = 100;  // the progress to report, in percent; 0 counts as 100
    DESCRIBE(AchievementConfig, void, commonAchievementID, achievementProgress)
  };
  std::vector<AchievementConfig> configs;
  DESCRIBE(AchievementReporter, engine::Component, configs)

  void Report() const;
  static void Report(const std::string& id, int amount);
};
