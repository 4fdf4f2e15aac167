/*
 * Collects reminders in a stored list and gives the phone that whole list, not single changes.
 * Scheduling and cancelling only edit the list in memory and set changed_; saving and handing over
 * are left to OnGui.
 */
#include "economy/local_notifications_manager.h"

#include <ctime>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/walkthrough/command.h"

namespace Common::Managers {
REGISTER_COMPONENT(LocalNotificationsManager)

void LocalNotificationsManager::ScheduleLocalNotification(std::string callbackData,
                                                          std::string name, std::string body,
                                                          double time) {
  // Ids aren't checked for duplicates: scheduling one twice keeps both entries, so cancel the old
  // one first to replace it.
  scheduledActions_->push_back({std::move(callbackData), std::move(name), std::move(body), time});
  changed_ = true;
}

void LocalNotificationsManager::CancelNotifications(std::string_view feature) {
  std::erase_if(*scheduledActions_, [&](const NotificationToBeScheduled& reminder) {
    return reminder.callbackData.starts_with(feature);
  });
  changed_ = true;
}

/// If notifications were changed in this frame, saves them all at once and hands them to the phone.
void LocalNotificationsManager::OnGui() {
  // changed_ starts as true, so the first call also drops reminders that fell due since the last
  // run.
  if (std::exchange(changed_, false)) {
    std::erase_if(*scheduledActions_, [](const NotificationToBeScheduled& reminder) {
      return reminder.time <= engine::Clock::UtcNow();
    });
    scheduledActions_.Save();
    handedToPhone_ = false;
  }
  // Until reminders are allowed, handedToPhone_ stays false, so each later frame asks again.
  if (handedToPhone_ || !Tolvane::IPlatform::get().MayRemind()) return;
  Tolvane::IPlatform::get().Remind(*scheduledActions_);
  handedToPhone_ = true;
}

namespace {
const engine::Command reminders{
    "reminders", "lists the notifications that a phone would show, with their times",
    [](const engine::Words&) {
      std::string list;
      for (const auto& reminder : Manager::Get<LocalNotificationsManager>().scheduledActions()) {
        const auto time = static_cast<std::time_t>(reminder.time);
        char text[32];
        // Local time, unlike the stored UTC seconds.
        std::strftime(text, sizeof text, "%F %R", std::localtime(&time));
        list += engine::Join("\n", text, "  ", reminder.callbackData, "  ", reminder.body);
      }
      return list;
    }};
}  // namespace
}  // namespace Common::Managers
