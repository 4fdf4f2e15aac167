#pragma once

#include <string>
#include <vector>

#include "common/core/stored_record.h"
#include "economy/publisher/platform.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Reminders that reach the player outside the game. They are kept from run to run, and handed to
/// the phone once the player has allowed them. A desktop has nobody to deliver them.
class LocalNotificationsManager : public Manager {
 public:
  using NotificationToBeScheduled = Tolvane::Reminder;
  DESCRIBE(LocalNotificationsManager, Manager)

  /// `callbackData` begins with a word of the feature, by which it cancels its own.
  void ScheduleLocalNotification(std::string callbackData, std::string name, std::string body,
                                 double time);
  void CancelNotifications(std::string_view feature);
  const std::vector<NotificationToBeScheduled>& scheduledActions() const {
    return *scheduledActions_;
  }

  void Init() override {}
  void OnGui() override;

 private:
  Utils::StoredRecord<std::vector<NotificationToBeScheduled>> scheduledActions_{"reminders"};
  bool changed_ = true, told_ = false;
};

}  // namespace Common::Managers
