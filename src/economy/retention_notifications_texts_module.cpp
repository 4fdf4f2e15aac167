/*
 * Registers the module that holds the texts of the retention reminders.
 */
#include "economy/retention_notifications_texts_module.h"

namespace Common::Managers {
REGISTER_MODULE(RetentionNotificationsTextsModule)
}  // namespace Common::Managers
