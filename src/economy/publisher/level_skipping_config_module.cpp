/*
 * Registers the module that decides when a failed level may be skipped.
 */
#include "economy/publisher/level_skipping_config_module.h"

namespace Common::Managers {
REGISTER_MODULE(LevelSkippingConfigModule)
}  // namespace Common::Managers
