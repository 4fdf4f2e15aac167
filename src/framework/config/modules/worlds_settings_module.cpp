/*
 * Registers the world settings, whose prices are 0 when isAdsFree is set.
 */
#include "framework/config/modules/worlds_settings_module.h"

REGISTER_MODULE(WorldsSettingsModule)
