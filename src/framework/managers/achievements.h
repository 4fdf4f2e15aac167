#pragma once

#include "engine/core/event.h"
#include "framework/managers/manager.h"

namespace Gameplay {

/// Remembers how far the player has come with each achievement, in percent. How they are called is
/// told by files in content/achievements/: player/progress/achievements.h.
class AchievementsManager : public Common::Managers::Manager {
 public:
  DESCRIBE(AchievementsManager, Manager)
  void Init() override {}
  void Report(const std::string& id, int percent);
  int Progress(const std::string& id) const;
  bool IsReached(const std::string& id) const { return Progress(id) >= 100; }

  engine::Event<const std::string&> reached;  // once for each
};

}  // namespace Gameplay

/// Reports the achievements that belong to its object, such as a thing that can be crafted.
class AchievementReporter : public engine::Component {
 public:
  struct AchievementConfig {
    std::string commonAchievementID;
    int achievementProgress = 100;  // percent; 0 counts as 100
    DESCRIBE(AchievementConfig, void, commonAchievementID, achievementProgress)
  };
  std::vector<AchievementConfig> configs;
  DESCRIBE(AchievementReporter, engine::Component, configs)

  void Report() const;
  static void Report(const std::string& id, int amount);
};
