/*
 * Registers the module that holds the pause menu's ad countdown switch.
 */
#include "economy/publisher/pause_ad_timer_module.h"

namespace Common::Managers {
REGISTER_MODULE(PauseAdTimerModule)
}  // namespace Common::Managers
