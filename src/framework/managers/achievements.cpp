#include "framework/managers/achievements.h"

using Common::Managers::Manager;
using Gameplay::AchievementsManager;

namespace Gameplay {
REGISTER_COMPONENT(AchievementsManager)
}
REGISTER_COMPONENT(AchievementReporter)

void AchievementReporter::Report() const {
  for (const auto& config : configs)
    Report(config.commonAchievementID,
           config.achievementProgress ? config.achievementProgress : 100);
}

void AchievementReporter::Report(const std::string& id, int amount) {
  if (Manager::Contains<AchievementsManager>())
    Manager::Get<AchievementsManager>().Report(id, amount);
}
