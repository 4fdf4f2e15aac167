#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Packs that the player is offered now and then. A pack is written as its items:
/// "SoftCurrency:250|AditionalBlocks:5".
class OfferSettingsModule : public ModelModule {
 public:
  /// There are packs at all.
  const Setting<bool> AreStarterPacksEnabled{this, "starterpack.enabled", true};
  /// Seconds of play before the very first one.
  const Setting<int> GetStarterPackShowDelay{this, "starterpack.delayafterstart", 60};

  /// Packs that come one after the other, from 0.
  const Setting<int> GetNrOfDynamicStarterPacks{this, "starterpack.nrofpacks", 0};
  const SettingSeries<std::string> GetActiveStarterPack{this, "starterpack.{0}.awards", MaxPacks,
                                                        ""};
  /// In English, with its translation under "starterpack.title." and these words.
  const SettingSeries<std::string> GetStarterPackTitle{this, "starterpack.{0}.title", MaxPacks, ""};
  /// As a PackPrice.
  const SettingSeries<std::string> GetStarterPackPrice{this, "starterpack.{0}.price", MaxPacks, ""};
  /// Seconds between the last one that the player took and this.
  const SettingSeries<int> GetDynamicStarterPackDelay{this, "starterpack.{0}.delay", MaxPacks,
                                                      86400};
  /// Seconds for which it waits for him.
  const SettingSeries<int> GetDynamicStarterPackAvaliabilityTime{
      this, "starterpack.{0}.avaliability", MaxPacks, 28800};
  /// How often it opens by itself; it can always be had with its button.
  const SettingSeries<int> GetDynamicStarterPackMaxShows{this, "starterpack.{0}.shows", MaxPacks,
                                                         1};

  /// After those come surprises, with something that the player lacks.
  const Setting<bool> AreOfferPacksEnabled{this, "offerpack.enabled", true};
  const Setting<int> GetOfferPackShowDelayBetween{this, "offerpack.delaybetween", 86400};
  const Setting<int> GetOfferPackValidTime{this, "offerpack.timevalid", 86400};

 private:
  static constexpr int MaxPacks = 15;
};

}  // namespace Common::Managers
