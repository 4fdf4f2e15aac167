#include "economy/local_notifications_manager.h"
#include "economy/retention_notifications_texts_module.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device.h"
#include "framework/config/model_manager.h"

namespace Common::Managers {
namespace {
/// Has the player reminded of the game when he stays away for some days.
class RetentionNotificationsManager : public Manager {
 public:
  DESCRIBE(RetentionNotificationsManager, Manager)

  std::vector<const engine::Type*> GetDependencies() override {
    return {&engine::Type::Of<LocalNotificationsManager>()};
  }
  void Init() override {}

  void OnGui() override {
    auto& reminders = Get<LocalNotificationsManager>();
    if (done_ || !reminders.authorized) return;
    done_ = true;
    reminders.CancelAllNotifications();
    const auto& texts = Gameplay::ModelManager::Of<RetentionNotificationsTextsModule>();
    for (int days : texts.Days)
      if (const std::string& text = texts.GetText(days); !text.empty())
        reminders.ScheduleLocalNotification(engine::Join("retention.", days, "d"),
                                            engine::Device::ApplicationName(), text,
                                            engine::Clock::UtcNow() + days * 86400.0);
  }

 private:
  bool done_ = false;
};
REGISTER_COMPONENT(RetentionNotificationsManager)
}  // namespace
}  // namespace Common::Managers
