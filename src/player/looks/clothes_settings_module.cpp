/*
 * Registers the module that holds the settings for unlocking clothes.
 */
#include "player/looks/clothes_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(ClothesSettingsModule)
}  // namespace Common::Managers
