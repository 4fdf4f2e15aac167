/*
 * Keeps each achievement's percentage in the store under a key made from its id, and raises events
 * when a report increases it. AchievementReporter is the way in for objects in the scenes, and
 * passes its reports on to the manager.
 */
#include "framework/managers/achievements.h"

#include "engine/store/store.h"

using Common::Managers::Manager;
using Gameplay::AchievementsManager;

namespace Gameplay {
REGISTER_COMPONENT(AchievementsManager)

static std::string KeyOf(const std::string& id) { return "achievement." + id; }

// A duplicate `commonId` makes `emplace` return false and leaves the first entry in place.
// ManagersContainer catches and logs the exception, so the settings indexed before the duplicate
// stay usable.
void AchievementsManager::Init() {
  achievementDict_.clear();
  for (const auto& setting : achievementSettings)
    if (!achievementDict_.emplace(setting.commonId, setting.achievementId).second)
      throw std::runtime_error("The achievement " + setting.commonId + " has two settings");
}

int AchievementsManager::Progress(const std::string& id) const {
  return engine::Store::GetInt(KeyOf(id));
}

void AchievementsManager::Report(const std::string& id, int percent) {
  // Progress never falls: with 40 stored, a report of 30 or 40 changes nothing, and no event is
  // raised.
  if (percent <= Progress(id)) return;
  engine::Store::Set(KeyOf(id), std::min(percent, 100));
  // An achievement without a platform id is still stored and can still raise `reached`.
  if (auto onPlatform = achievementDict_.find(id); onPlatform != achievementDict_.end())
    advancedOnPlatform(onPlatform->second, Progress(id));
  if (IsReached(id)) reached(id);
}
}  // namespace Gameplay
REGISTER_COMPONENT(AchievementReporter)

void AchievementReporter::Report() const {
  for (const auto& config : configs)
    Report(config.commonAchievementID,
           config.achievementProgress ? config.achievementProgress : 100);
}

void AchievementReporter::Report(const std::string& id, int amount) {
  // Without the manager, for instance before its scene is loaded, the report is dropped instead of
  // throwing.
  if (Manager::Contains<AchievementsManager>())
    Manager::Get<AchievementsManager>().Report(id, amount);
}
