/*
 * Registers the module of the iOS link with the configuration.
 */
#include "framework/config/modules/ios_app_url_module.h"

namespace Common::Managers {
REGISTER_MODULE(IOSAppURLModule)
}  // namespace Common::Managers
