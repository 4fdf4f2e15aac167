#pragma once

#include "gifts/packs/offer_pack_state.h"

namespace States {

/// The screen of the single starter pack. The setting "starterpack.gender" chooses its colour and
/// its picture.
class StarterPackState : public OfferPackState {
 public:
  engine::Color boyColor, girlColor;  // the tint of the screen's `colorItems` for each gender
  std::string boyBGpath, girlBGpath;  // the paths of the pack's picture for each gender
  DESCRIBE(StarterPackState, OfferPackState, boyColor, girlColor, boyBGpath, girlBGpath)

  /// Opens this screen over the pause menu when the starter pack is due and `showInPauseState` is
  /// set, at most once for each visit of the menu.
  void OnGui() override;

 protected:
  bool IsDue() override { return Packs().showInGamePlay && Packs().ShouldShowStarterPack(); }
  std::optional<OfferPackManager::Offer> OpenPack() override;
  void Decorate(int number) override;
  std::string ItemId() const override;
  void ShowTitle(int number);

 private:
  bool shownInThisPause_ = false;
};

/// The screen of DynamicOfferPackManager's packs, each with a picture of its own. A scene holds it
/// in place of StarterPackState.
class DynamicStarterPackState : public StarterPackState {
 public:
  DESCRIBE(DynamicStarterPackState, StarterPackState)

 protected:
  void Decorate(int number) override;
  std::string ItemId() const override { return "starterpack"; }
};

}  // namespace States
