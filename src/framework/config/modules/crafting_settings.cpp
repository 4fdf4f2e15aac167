/*
 * Registers the crafting switches, so that ModelManager creates their module.
 */
#include "framework/config/modules/crafting_settings.h"

namespace Common::Managers {
REGISTER_MODULE(CraftingSettings)
}  // namespace Common::Managers
