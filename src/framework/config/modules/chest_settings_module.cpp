/*
 * Registers the treasure chest settings, so that ModelManager creates their module.
 */
#include "framework/config/modules/chest_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(ChestSettingsModule)
}
