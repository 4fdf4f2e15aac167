#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the packs that the player is offered now and then. A pack is written as its
/// items: "SoftCurrency:250|AditionalBlocks:5". All times are in seconds.
class OfferSettingsModule : public ModelModule {
 public:
  /// The seconds of total play time before the first pack of any kind is offered.
  const Setting<int> GetStarterPackShowDelay{this, "starterpack.delayafterstart", 60};
  /// Returns the items of a configured pack, or "" if there is none with that index. They come from
  /// "starterpack.N.awards" if "starterpack.nrofpacks" is set, else from "offerpack.starter.N".
  std::string GetActiveStarterPack(int index) const;
  /// A pack's English title. Its translation key is "starterpack.title." followed by that title.
  const SettingSeries<std::string> GetStarterPackTitle{this, "starterpack.{0}.title", MaxPacks, ""};
  /// A pack's price, in the text form of PackPrice; empty is free.
  const SettingSeries<std::string> GetStarterPackPrice{this, "starterpack.{0}.price", MaxPacks, ""};

  // The single starter pack of OfferPackManager
  const Setting<bool> AreStarterPacksEnabled{this, "starterpack.enabled", true};
  /// The index of the configured pack that serves as the starter pack.
  const Setting<int> GetActiveStarterIndex{this, "offerpack.active.starter", 0};
  /// The Skin::Gender whose colour and picture the starter pack's screen has.
  const Setting<int> GetStarterGender{this, "starterpack.gender", 0};
  /// The seconds for which the starter pack can be had after it was first shown. It only runs out
  /// if surprise packs are enabled.
  const Setting<int> GetStarterPackValidTime{this, "starterpack.timevalid", 86400};
  /// The seconds before the starter pack's screen opens by itself again.
  const Setting<int> GetStarterPackShowDelayBetween{this, "starterpack.delaybetween", 60};

  // The sequence of packs of DynamicOfferPackManager, numbered from 0
  const Setting<bool> AreDynamicStarterPacksEnabled{this, "dynamicstarterpack.enabled", false};
  const Setting<int> GetNrOfDynamicStarterPacks{this, "starterpack.nrofpacks", 0};
  /// For each offer pack: the least seconds from when it was offered, or taken, until the next pack
  /// is offered.
  const SettingSeries<int> GetDynamicStarterPackDelay{this, "starterpack.{0}.delay", MaxPacks,
                                                      86400};
  /// For each offer pack: the seconds for which it stays available each time it is offered.
  const SettingSeries<int> GetDynamicStarterPackAvaliabilityTime{
      this, "starterpack.{0}.avaliability", MaxPacks, 28800};
  /// For each offer pack: how often its screen is shown before the next pack takes over. With -1
  /// the pack returns until it is taken, and has no gift button: it only opens by itself.
  const SettingSeries<int> GetDynamicStarterPackMaxShowsRaw{this, "starterpack.{0}.shows", MaxPacks,
                                                            1};
  /// How often the screen of offer pack `index` is shown before the next pack takes over; INT_MAX
  /// for no limit.
  int GetDynamicStarterPackMaxShows(int index) const;

  // Surprise packs, which are filled at random with things that the player lacks
  const Setting<bool> AreOfferPacksEnabled{this, "offerpack.enabled", true};
  /// The seconds from the end of the starter pack until a surprise pack first opens by itself. The
  /// player's total play time is subtracted from them.
  const Setting<int> GetOfferPackShowDelay{this, "offerpack.delayafterstart", 60};
  /// The seconds before a surprise pack's screen opens by itself again. With
  /// DynamicOfferPackManager, the least seconds from a surprise pack until the next pack is
  /// offered.
  const Setting<int> GetOfferPackShowDelayBetween{this, "offerpack.delaybetween", 60};
  /// The seconds for which a surprise pack can be had.
  const Setting<int> GetOfferPackValidTime{this, "offerpack.timevalid", 86400};
  const Setting<int> GetOfferPackCoins{this, "offerpack.coins", 5000};
  /// The range of the random amount of each resource in a surprise pack, both ends included.
  const Setting<int> GetOfferPackLeastResources{this, "offerpack.resources.least", 0};
  const Setting<int> GetOfferPackMostResources{this, "offerpack.resources.most", 199};

 private:
  static constexpr int MaxPacks = 15;
  const SettingSeries<std::string> awards_{this, "starterpack.{0}.awards", MaxPacks, ""};
};

}  // namespace Common::Managers
