/*
 * Registers the block unlocking settings, so that ModelManager creates their module.
 */
#include "framework/config/modules/blocks_unlocking_module.h"

namespace Common::Managers {
REGISTER_MODULE(BlocksUnlockingModule)
}  // namespace Common::Managers
