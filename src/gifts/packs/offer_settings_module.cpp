/*
 * Picks the setting that holds a pack's items, and turns negative show counts into INT_MAX.
 */
#include "gifts/packs/offer_settings_module.h"

#include <climits>

namespace Common::Managers {

REGISTER_MODULE(OfferSettingsModule)

std::string OfferSettingsModule::GetActiveStarterPack(int index) const {
  // With a count of 3, index 3 gives an empty text and doesn't fall back on "offerpack.starter.3".
  if (const int count = GetNrOfDynamicStarterPacks(); count > 0)
    return index < count ? awards_(index) : "";
  return settings().GetString("offerpack.starter." + std::to_string(index), "");
}

int OfferSettingsModule::GetDynamicStarterPackMaxShows(int index) const {
  const int shows = GetDynamicStarterPackMaxShowsRaw(index);
  return shows < 0 ? INT_MAX : shows;
}

}  // namespace Common::Managers
