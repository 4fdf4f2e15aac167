/*
 * Decides from the total play time whether an ad is due in an ad context. The constructor builds
 * the settings and store keys of the contexts, and the other methods look them up through Find.
 * Due times follow from the settings and the stored number of ads, so HasToShowAdForContext moves
 * the schedule on by storing a new number.
 */
#include "framework/ads/time_based_ad_requirements_module.h"

#include <climits>

#include "engine/store/store.h"

namespace Common::Managers {

REGISTER_MODULE(TimeBasedAdRequirementsModule, std::vector<std::string>{"pause"})

namespace Store = engine::Store;

namespace {
/// Returns after how many seconds of play ad number `n` is due. Ad 0 is due at `first`, and each
/// pause between two ads is longer than the previous one by `addition`.
std::int64_t DueTimeOf(std::int64_t n, int first, std::int64_t addition) {
  // With `first` 100 and `addition` 60, ads 0 to 3 are due at 100, 160, 280 and 460, so the gaps
  // are 60, 120 and 180. An int would overflow here with a setting of INT_MAX.
  return first + addition * (n * (n + 1) / 2);
}
}  // namespace

TimeBasedAdRequirementsModule::TimeBasedAdRequirementsModule(
    const std::vector<std::string>& contextIds) {
  for (const auto& id : contextIds) {
    Keys& keys = contexts_[id];
    keys = {"ad." + id + ".firsttime", "ad." + id + ".nexttimedelayaddition",
            "ad." + id + ".enabled", id + "AdsShown"};
    // Until a context's times are configured, its first ad is due at INT_MAX seconds, which no int
    // play time exceeds, so no ad is shown.
    Declare(keys.firstTime, INT_MAX);
    Declare(keys.addition, INT_MAX);
    Declare(keys.enabled, true);
  }
}

const TimeBasedAdRequirementsModule::Keys* TimeBasedAdRequirementsModule::Find(
    std::string_view contextId) const {
  auto entry = contexts_.find(contextId);
  return entry == contexts_.end() ? nullptr : &entry->second;
}

std::int64_t TimeBasedAdRequirementsModule::DueTime(const Keys& keys) const {
  int shown = std::max(0, Store::GetInt(keys.adsShown, -1));
  return DueTimeOf(shown, settings().GetInt(keys.firstTime), settings().GetInt(keys.addition));
}

bool TimeBasedAdRequirementsModule::HasToShowAdForContext(std::string_view contextId,
                                                          int timeInGame) {
  const Keys* keys = Find(contextId);
  if (!keys || contextIAP().isAdsFree || !IsEnabled(contextId)) return false;
  int first = settings().GetInt(keys->firstTime);
  if (first < 1 || DueTime(*keys) >= timeInGame) return false;
  int passed = 0;
  // An addition of 0 would keep the due time at `first`, and the loop below would never end.
  int addition = std::max(1, settings().GetInt(keys->addition));
  while (DueTimeOf(passed, first, addition) <= timeInGame) ++passed;
  // Missed ads aren't made up for. With a first time of 100, an addition of 60 and 300 seconds
  // played, ads 0 to 2 are past, so 3 is stored and the next ad is due at 460.
  Store::Set(keys->adsShown, passed);
  return true;
}

int TimeBasedAdRequirementsModule::TimeRemainingForContext(std::string_view contextId,
                                                           int timeInGame) const {
  const Keys* keys = Find(contextId);
  if (!keys || settings().GetInt(keys->firstTime) <= 0) return 0;
  // The difference can exceed an int, for instance with both settings at INT_MAX and one ad shown.
  return static_cast<int>(std::min<std::int64_t>(DueTime(*keys) - timeInGame, INT_MAX));
}

bool TimeBasedAdRequirementsModule::IsEnabled(std::string_view contextId) const {
  const Keys* keys = Find(contextId);
  return !keys || settings().GetBool(keys->enabled);
}

}  // namespace Common::Managers
