#pragma once

#include <string>
#include <vector>

#include "framework/managers/manager.h"

namespace Common::Managers {

/// Reminders that reach the player outside the game, once he has allowed them. A desktop has nobody
/// to ask and to deliver them, so they wait here until they are cancelled.
class LocalNotificationsManager : public Manager {
 public:
  struct NotificationToBeScheduled {
    std::string callbackData;  // tells which one it was that led the player back
    std::string name, body;
    double time = 0;  // UTC
  };
  DESCRIBE(LocalNotificationsManager, Manager)

  bool authorized = false;

  void ScheduleLocalNotification(std::string callbackData, std::string name, std::string body,
                                 double time) {
    scheduledActions_.push_back({std::move(callbackData), std::move(name), std::move(body), time});
  }
  void CancelAllNotifications() { scheduledActions_.clear(); }
  const std::vector<NotificationToBeScheduled>& scheduledActions() const {
    return scheduledActions_;
  }

  void Init() override {}

 private:
  std::vector<NotificationToBeScheduled> scheduledActions_;
};

}  // namespace Common::Managers
