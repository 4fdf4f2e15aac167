#include "economy/publisher/pause_ad_timer_module.h"
#include "engine/core/clock.h"
#include "framework/ads/time_based_ad_requirements_module.h"
#include "framework/config/model_manager.h"
#include "framework/config/translate_text.h"
#include "framework/managers/total_playtime_manager.h"
#include "screens/play/hud_element.h"

namespace {
using namespace Common::Managers;
using Gameplay::ModelManager;

/// Counts down the last minute before an ad is due in the pause menu, so that it is no surprise.
/// Its text has "{s}" in the place of the seconds.
class PauseAdTimer : public States::HudElement {
 public:
  DESCRIBE(PauseAdTimer, HudElement)

  void Watch() override {
    const int seconds = CountDown();
    if (std::exchange(seconds_, seconds) != seconds) WriteSeconds();
  }
  bool Wanted() const override { return seconds_ > 0; }

 private:
  /// Returns the seconds to show, or 0 while there is nothing to count down.
  int CountDown() {
    constexpr int Ahead = 60;
    const auto& rules = ModelManager::Of<TimeBasedAdRequirementsModule>();
    if (!ModelManager::Of<PauseAdTimerModule>().GetAdTimerEnabled() ||
        rules.contextIAP().isAdsFree || !rules.IsEnabled("pause"))
      return 0;
    // The play time grows in steps of several seconds; the real clock counts in between.
    const int left =
        rules.TimeRemainingForContext("pause", TotalPlaytimeManager::GetTotalPlaytime());
    const double now = engine::Clock::SinceStart();
    if (std::exchange(leftAtLastStep_, left) != left) dueAt_ = now + left;
    return left > Ahead ? 0 : std::max(static_cast<int>(std::ceil(dueAt_ - now)), 0);
  }
  void WriteSeconds() {
    auto& words = *Owner().Get<TranslateText>();
    words.ClearVisitors();
    words.AddVisitor([seconds = std::to_string(seconds_)](std::string text) {
      if (const auto at = text.find("{s}"); at != text.npos) text.replace(at, 3, seconds);
      return text;
    });
    words.ForceRefresh();
  }

  int leftAtLastStep_ = 0, seconds_ = 0;
  double dueAt_ = 0;  // real time
};
REGISTER_COMPONENT(PauseAdTimer)
}  // namespace
