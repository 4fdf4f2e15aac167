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

/// Where a publisher shows something when the player opens the menu: counts the last minute before
/// that, so that nobody is surprised. Its text says "{s}" where the seconds stand.
class PauseAdTimer : public States::HudElement {
 public:
  DESCRIBE(PauseAdTimer, HudElement)

  bool Wanted() const override {
    constexpr int Ahead = 60;
    const auto& rules = ModelManager::Of<TimeBasedAdRequirementsModule>();
    if (!ModelManager::Of<PauseAdTimerModule>().GetAdTimerEnabled() ||
        rules.contextIAP().isAdsFree || !rules.IsEnabled("pause"))
      return false;
    // Playtime is told in steps of some seconds.
    const int left =
        rules.TimeRemainingForContext("pause", TotalPlaytimeManager::GetTotalPlaytime());
    const double now = engine::Clock::SinceStart();
    if (std::exchange(told_, left) != left) dueAt_ = now + left;
    seconds_ = std::max(static_cast<int>(std::ceil(dueAt_ - now)), 0);
    return left > 0 && left <= Ahead && seconds_ > 0;
  }
  void OnGui() override {
    if (std::exchange(shown_, seconds_) == seconds_) return;
    auto& words = *Owner().Get<TranslateText>();
    words.ClearVisitors();
    words.AddVisitor([seconds = std::to_string(shown_)](std::string text) {
      if (const auto at = text.find("{s}"); at != text.npos) text.replace(at, 3, seconds);
      return text;
    });
    words.ForceRefresh();
  }

 private:
  mutable int told_ = 0, seconds_ = 0;
  mutable double dueAt_ = 0;  // real time
  int shown_ = 0;
};
REGISTER_COMPONENT(PauseAdTimer)
}  // namespace
