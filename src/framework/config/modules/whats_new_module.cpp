/*
 * Registers the module whose setting keys contain the application's version.
 */
#include "framework/config/modules/whats_new_module.h"

REGISTER_MODULE(WhatsNewModule)
