#pragma once

#include "framework/managers/manager.h"

namespace Gameplay {

/// Hears of every achievement. On a desktop nobody is told of them yet.
class AchievementsManager : public Common::Managers::Manager {
 public:
  DESCRIBE(AchievementsManager, Manager)
  void Init() override {}
  void Report(const std::string& /*id*/, int /*amount*/) {}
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
