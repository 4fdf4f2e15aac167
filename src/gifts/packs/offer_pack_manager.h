#pragma once

#include <optional>

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/packs/offer_pack_definition.h"
#include "gifts/packs/offer_settings_module.h"
#include "gifts/packs/pack_price.h"

/// Decides which pack the player is offered, and when its screen opens by itself. This class offers
/// one starter pack until it is taken or runs out, and surprise packs from then on.
/// DynamicOfferPackManager offers a sequence instead; a scene holds one of the two.
class OfferPackManager : public Common::Managers::Manager {
 public:
  static constexpr int Surprise = -1;
  struct Offer {
    int number = Surprise;  // the pack's index in the settings, or Surprise
    OfferPackDefinition pack;
    PackPrice price;
  };

  // Whether the starter pack may open by itself during play, and over the pause menu
  bool showInGamePlay = true;
  bool showInPauseState = false;
  DESCRIBE(OfferPackManager, Manager, showInGamePlay, showInPauseState)

  /// Returns the configured pack that is on offer now, if any. A call can start a pack's countdown,
  /// so call this only where the player sees the pack.
  virtual std::optional<Offer> GetStarterPack();
  /// Returns the surprise pack that is on offer now, if any; never while a starter pack is. A call
  /// can start the pack's countdown.
  virtual std::optional<Offer> GetCurrentOffer();
  /// The seconds for which the pack on offer can still be had.
  virtual std::int64_t GetSecondsToEnd();
  /// True while the play screen's gift button should lead to a pack.
  virtual bool ShouldShowPackButton();

  /// True when the starter pack's screen is due to open by itself.
  virtual bool ShouldShowStarterPack();
  virtual bool ShouldShowOfferPack();
  /// Records that the starter pack's screen has opened, for the timing of the offers.
  virtual void OnStarterShow();
  virtual void OnOfferPackShown();
  /// Records that the screen of the pack with index `number` has closed; the wait until that screen
  /// opens by itself again starts now.
  virtual void OnPackClosed(int number);

  /// Gives the player the pack's items in one store transaction, and returns their pictures. It
  /// doesn't take the price, and also works for a pack that has run out meanwhile.
  Gifts GrantPack(const Offer& offer);

  void Init() override {}

 protected:
  static const Common::Managers::OfferSettingsModule& Rules();
  /// True once the player has played long enough to be offered the first pack.
  static bool HasPlayedEnough();
  static Offer ConfiguredPack(int number);
  /// Returns the stored surprise pack. Draws new contents if none is stored, or if one of its items
  /// no longer gives anything new.
  static Offer LoadOfferPack();
  /// Discards the stored surprise pack, so that the next one has new contents and a full countdown.
  static void GenerateOfferPack();
  /// Records that the pack was taken. Called inside the transaction of GrantPack.
  virtual void OnPackGranted(int number);

  /// The times at which packs were taken, so that setting the device's clock back and forth can't
  /// earn a pack twice.
  PaidTimes taken_{"offerpack.taken", 1};

 private:
  /// True if the starter pack is over, or if there is none. Ends it when its time has run out.
  bool CheckStarterEnd();
};
