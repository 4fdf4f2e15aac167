/*
 * Registers DressupModule; its settings and their defaults are in the header.
 */
#include "economy/dressup_module.h"

namespace Common::Managers {
REGISTER_MODULE(DressupModule)
}  // namespace Common::Managers
