/*
 * Registers ProgressModule, whose settings are defined entirely in its header.
 */
#include "player/progress/progress_module.h"

namespace Common::Managers {
REGISTER_MODULE(ProgressModule)
}  // namespace Common::Managers
