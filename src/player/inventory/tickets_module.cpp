/*
 * Registers the ticket settings that the ticket manager looks up by type.
 */
#include "player/inventory/tickets_module.h"

namespace Common::Managers {
REGISTER_MODULE(TicketsModule)
}  // namespace Common::Managers
