/*
 * Registers the free chest's settings class as a module, without constructor arguments.
 */
#include "gifts/daily_chest_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(DailyChestSettingsModule)
}  // namespace Common::Managers
