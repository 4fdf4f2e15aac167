/*
 * Builds the list of starter packs from the settings and picks one of them by its place in that
 * list.
 */
#include "economy/offer_settings_module.h"

namespace Common::Managers {

REGISTER_MODULE(OfferSettingsModule)

std::vector<std::string> OfferSettingsModule::GetOfferPacks() const {
  std::vector<std::string> packs;
  int dynamic = GetNrOfDynamicStarterPacks();
  // Empty entries are skipped: if only 0 and 2 are filled, pack 2 gets index 1.
  for (int i = 0; i < dynamic; ++i)
    if (const auto& pack = awards_(i); !pack.empty()) packs.push_back(pack);
  // Without dynamic packs, the first gap in the numbering ends the list.
  for (int i = 0; dynamic <= 0; ++i) {
    auto pack = settings().GetString("offerpack.starter." + std::to_string(i), "");
    if (pack.empty()) break;
    packs.push_back(std::move(pack));
  }
  return packs;
}

std::string OfferSettingsModule::GetActiveStarterPack(int index) const {
  auto packs = GetOfferPacks();
  if (index == -1) index = activeStarterPack_();
  return index < 0 || index >= std::ssize(packs) ? "" : packs[index];
}

}  // namespace Common::Managers
