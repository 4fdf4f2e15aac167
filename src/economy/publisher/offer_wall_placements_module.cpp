/*
 * Registers the offer wall's list of placements, giving the base names without any price suffix.
 */
#include "economy/publisher/offer_wall_placements_module.h"

namespace Common::Managers {
REGISTER_MODULE(OfferWallPlacementsModule,
                std::vector<std::string>{"Common", "Rewarded", "Title", "Pause", "Gameplay",
                                         "Getblocks", "Getworldslot"})
}  // namespace Common::Managers
