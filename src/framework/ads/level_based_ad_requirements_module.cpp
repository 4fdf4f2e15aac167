/*
 * Registers the ad rule for three contexts; it refuses ads for others.
 */
#include "framework/ads/level_based_ad_requirements_module.h"

namespace Common::Managers {
REGISTER_MODULE(LevelBasedAdRequirementsModule,
                std::vector<std::string>{"title", "gameplay", "cooking"})
}  // namespace Common::Managers
