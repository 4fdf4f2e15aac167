/*
 * Registers the general advertisement settings, so that ModelManager creates their module.
 */
#include "framework/config/modules/common_ad_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(CommonAdSettingsModule)
}  // namespace Common::Managers
