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

/// Warns the player of the next ad in the pause menu by counting down the last minute before it is
/// due. "{s}" in its text stands for the seconds.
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
    constexpr int ShownFor = 60;  // the countdown begins this many seconds before the ad
    const auto& rules = ModelManager::Of<TimeBasedAdRequirementsModule>();
    if (!ModelManager::Of<PauseAdTimerModule>().GetAdTimerEnabled() ||
        rules.contextIAP().isAdsFree || !rules.IsEnabled("pause"))
      return 0;
    // The play time grows in steps of several seconds; the real clock counts in between.
    const int left =
        rules.TimeRemainingForContext("pause", TotalPlaytimeManager::GetTotalPlaytime());
    const double now = engine::Clock::SinceStart();
    if (std::exchange(leftAtLastStep_, left) != left) dueAt_ = now + left;
    return left > ShownFor ? 0 : std::max(static_cast<int>(std::ceil(dueAt_ - now)), 0);
  }
  void WriteSeconds() {
    auto& caption = *Owner().Get<TranslateText>();
    caption.ClearVisitors();
    caption.AddVisitor([seconds = std::to_string(seconds_)](std::string text) {
      if (const auto at = text.find("{s}"); at != text.npos) text.replace(at, 3, seconds);
      return text;
    });
    caption.ForceRefresh();
  }

  int leftAtLastStep_ = 0, seconds_ = 0;
  double dueAt_ = 0;  // the real time at which the ad is due, in seconds
};
REGISTER_COMPONENT(PauseAdTimer)
}  // namespace
