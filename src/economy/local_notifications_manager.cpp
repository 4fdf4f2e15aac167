#include "economy/local_notifications_manager.h"

namespace Common::Managers {
REGISTER_COMPONENT(LocalNotificationsManager)
}  // namespace Common::Managers
