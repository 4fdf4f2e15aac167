/*
 * Registers the fishing settings and spaces out the reminders by a stored count of those already
 * shown.
 */
#include "minigames/fishing/fishing_module.h"

#include "engine/store/store.h"

namespace Common::Managers {

REGISTER_MODULE(FishingModule)

bool FishingModule::HasToShowFishingReminder(int passedTime) {
  constexpr auto shownFishingReminder = "shownFishingReminder";
  if (!IsFishingReminderEnabled()) return false;
  int first = fishingReminderFirstTime_(), divider = fishingReminderTimeDivider_();
  // 64 bits keep the product below from overflowing.
  std::int64_t shown = engine::Store::GetInt(shownFishingReminder);
  // With 180 and 60, reminders fall due from 181, 241 and 301 seconds.
  bool due = shown == 0 ? first < passedTime
                        : passedTime - first - (shown - 1) * std::max(divider, 1) > divider;
  if (due) engine::Store::Set(shownFishingReminder, static_cast<int>(shown + 1));
  return due;
}

}  // namespace Common::Managers
