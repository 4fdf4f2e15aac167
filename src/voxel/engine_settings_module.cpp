/*
 * Registers the settings module; its accessors are inline in the header.
 */
#include "voxel/engine_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(EngineSettingsModule)
}  // namespace Common::Managers
