/*
 * Keeps one running total per kind of countable in the store and turns additions into experience.
 * Init takes the rates from the settings; Add writes the new total, then hands count times rate to
 * ProgressManager, which raises the levels.
 */
#include "player/progress/progress_counter.h"

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "player/progress/experience_module.h"
#include "player/progress/progress_manager.h"

REGISTER_COMPONENT(ProgressCounter)

using Common::Managers::ExperienceModule;
using Common::Managers::Manager;
using Gameplay::ModelManager;

namespace {
std::string KeyOf(Countables item) { return "count." + Common::Managers::KeyPart(item); }
}  // namespace

void ProgressCounter::Init() {
  if (!Manager::Contains<ModelManager>()) return;
  const auto& settings = ModelManager::Of<ExperienceModule>();
  // A negative setting keeps the rate that the entry already has, whereas 0 replaces it and so
  // ends the experience for that kind.
  for (auto& counted : countedItems)
    if (int experience = settings.GetExperiencePerCount(counted.itemType); experience >= 0)
      counted.expPerIncrement = experience;
}

void ProgressCounter::Add(Countables item, int count) {
  // Stored before the checks below, so the total grows even without a ProgressManager or an entry
  // for this kind.
  engine::Store::Set(KeyOf(item), GetCountFor(item) + count);
  if (!Manager::Contains<ProgressManager>()) return;
  auto counted = std::find_if(countedItems.begin(), countedItems.end(),
                              [&](const CountedItem& entry) { return entry.itemType == item; });
  if (counted != countedItems.end() && counted->expPerIncrement > 0)
    Manager::Get<ProgressManager>().IncreaseExperience(count * counted->expPerIncrement);
}

int ProgressCounter::GetCountFor(Countables item) const {
  return engine::Store::GetInt(KeyOf(item), 0);
}
