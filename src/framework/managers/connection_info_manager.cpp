/*
 * Registers a manager that only holds data; its Init does nothing.
 */
#include "framework/managers/connection_info_manager.h"

namespace Common::Managers {
REGISTER_COMPONENT(ConnectionInfoManager)
}  // namespace Common::Managers
