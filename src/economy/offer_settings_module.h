#pragma once

#include <limits>

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Packs of things that are offered now and then. A pack is written as its items:
/// "SoftCurrency:250|NoAds:True".
class OfferSettingsModule : public ModelModule {
 public:
  const Setting<bool> AreStarterPacksEnabled{this, "starterpack.enabled", true};
  const Setting<bool> AreOfferPacksEnabled{this, "offerpack.enabled", true};
  // All times are seconds.
  const Setting<int> GetStarterPackShowDelay{this, "starterpack.delayafterstart", 60};
  const Setting<int> GetStarterPackShowDelayBetween{this, "starterpack.delaybetween", 60};
  const Setting<int> GetStarterPackValidTime{this, "starterpack.timevalid", 86400};
  const Setting<int> GetOfferPackShowDelay{this, "offerpack.delayafterstart", 60};
  const Setting<int> GetOfferPackShowDelayBetween{this, "offerpack.delaybetween", 60};
  const Setting<int> GetOfferPackValidTime{this, "offerpack.timevalid", 86400};
  const Setting<int> GetStarterGender{this, "starterpack.gender", 0};

  /// The starter packs: the dynamic ones if there are any.
  std::vector<std::string> GetOfferPacks() const;
  /// One of them, -1 for the one that the settings choose; empty if there is none.
  std::string GetActiveStarterPack(int index) const;

  const Setting<bool> AreDynamicStarterPacksEnabled{this, "dynamicstarterpack.enabled", false};
  const Setting<int> GetNrOfDynamicStarterPacks{this, "starterpack.nrofpacks", 0};
  /// Between two showings of a pack, at least.
  const SettingSeries<int> GetDynamicStarterPackDelay{this, "starterpack.{0}.delay", MaxDynamic,
                                                      86400, 60};
  /// How long it can be had after each.
  const SettingSeries<int> GetDynamicStarterPackAvaliabilityTime{
      this, "starterpack.{0}.avaliability", MaxDynamic, 28800, 60};
  /// How often it is shown before the next one has its turn. -1: for ever, and without a button.
  const SettingSeries<int> GetDynamicStarterPackMaxShowsRaw{this, "starterpack.{0}.shows",
                                                            MaxDynamic, 1, 1};
  /// The same as a number to compare with.
  int GetDynamicStarterPackMaxShows(int index) const {
    int shows = GetDynamicStarterPackMaxShowsRaw(index);
    return shows < 0 ? std::numeric_limits<int>::max() : shows;
  }

 private:
  static constexpr int MaxDynamic = 15;
  const SettingSeries<std::string> awards_{this, "starterpack.{0}.awards", MaxDynamic, ""};
  const Setting<int> activeStarterPack_{this, "offerpack.active.starter", 0};
};

}  // namespace Common::Managers
