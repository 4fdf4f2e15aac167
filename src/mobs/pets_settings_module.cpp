/*
 * Registers the pet settings module, whose getters are in the header.
 */
#include "mobs/pets_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(PetsSettingsModule)
}  // namespace Common::Managers
