#include "gifts/packs/offer_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(OfferSettingsModule)
}  // namespace Common::Managers
