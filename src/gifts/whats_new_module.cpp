/*
 * Registers WhatsNewModule, whose settings are declared entirely in its header.
 */
#include "gifts/whats_new_module.h"

REGISTER_MODULE(WhatsNewModule)
