#pragma once

#include <string>
#include <vector>

#include "common/core/stored_record.h"
#include "economy/publisher/platform.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Keeps the scheduled local notifications from run to run, and hands them to the phone once the
/// player has allowed notifications. On a desktop they are never shown.
class LocalNotificationsManager : public Manager {
 public:
  using NotificationToBeScheduled = Tolvane::Reminder;
  DESCRIBE(LocalNotificationsManager, Manager)

  /// Schedules a notification with the title `name` for `time`, in seconds since 1970 (UTC). Its
  /// id, `callbackData`, should begin with a prefix that belongs to the feature.
  void ScheduleLocalNotification(std::string callbackData, std::string name, std::string body,
                                 double time);
  /// Removes all scheduled notifications whose id begins with the prefix `feature`.
  void CancelNotifications(std::string_view feature);
  const std::vector<NotificationToBeScheduled>& scheduledActions() const {
    return *scheduledActions_;
  }

  void Init() override {}
  void OnGui() override;

 private:
  Utils::StoredRecord<std::vector<NotificationToBeScheduled>> scheduledActions_{"reminders"};
  bool changed_ = true, handedToPhone_ = false;
};

}  // namespace Common::Managers
