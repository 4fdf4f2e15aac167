/*
 * Keeps the reminders for absent players in step with what they have already opened. At each start
 * it first records the notification that launched the game, then cancels the pending reminders and
 * schedules new ones counted from now. The stored flags written by CountOpened are what later
 * stops the loop in Init, so counting must come first.
 */
#include "economy/local_notifications_manager.h"
#include "economy/retention_notifications_texts_module.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"

namespace Common::Managers {
namespace {
using Texts = RetentionNotificationsTextsModule;

/// Schedules notifications for a player who stays away for 1, 3, 7 or 30 days. Once the player has
/// opened the game from one of them, that one and the earlier ones are never scheduled again.
class RetentionNotificationsManager : public Manager {
 public:
  DESCRIBE(RetentionNotificationsManager, Manager)

  std::vector<const engine::Type*> GetDependencies() override {
    return {&engine::Type::Of<LocalNotificationsManager>(),
            &engine::Type::Of<Gameplay::ModelManager>(), &engine::Type::Of<TranslationsManager>(),
            &engine::Type::Of<StatsManager>()};
  }

  void Init() override {
    CountOpened(Tolvane::IPlatform::get().OpenedBy());
    auto& reminders = Get<LocalNotificationsManager>();
    reminders.CancelNotifications(Feature);
    const auto& texts = Gameplay::ModelManager::Of<Texts>();
    // Goes from the longest absence to the shortest, so the first opened reminder also rules out
    // the shorter ones. If the 7-day one was opened, only the 30-day one is scheduled; if the
    // 30-day one was, none is.
    for (auto days = Texts::Days.rbegin(); days != Texts::Days.rend(); ++days) {
      const std::string id = IdFor(*days);
      if (HasOpened(id)) return;
      // A day without a text is skipped, but the shorter ones are still tried.
      if (const std::string& text = texts.GetText(*days); !text.empty())
        reminders.ScheduleLocalNotification(
            id, engine::Device::ApplicationName(),
            TranslationsManager::GetText(Texts::KeyFor(*days), text),
            engine::Clock::UtcNow() + *days * 86400.0);
    }
  }

 private:
  static constexpr std::string_view Feature = "retention.";
  static std::string IdFor(int days) { return engine::Join(Feature, days, "d"); }
  static std::string OpenedKey(const std::string& id) {
    return "retention.notification.already.opened." + id;
  }
  static bool HasOpened(const std::string& id) { return engine::Store::GetInt(OpenedKey(id)) == 1; }

  static void CountOpened(const std::string& id) {
    if (!id.starts_with(Feature)) return;
    Get<StatsManager>().NotificationOpened(id);
    // Must run before the flag is set below, or no opening would count as the first.
    if (!HasOpened(id)) Get<StatsManager>().NotificationOpenedUnique(id);
    engine::Store::Set(OpenedKey(id), 1);
  }
};
REGISTER_COMPONENT(RetentionNotificationsManager)
}  // namespace
}  // namespace Common::Managers
