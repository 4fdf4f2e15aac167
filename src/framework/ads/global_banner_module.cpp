/*
 * Registers the banner rule as a module, without further arguments.
 */
#include "framework/ads/global_banner_module.h"

namespace Common::Managers {
REGISTER_MODULE(GlobalBannerModule)
}  // namespace Common::Managers
