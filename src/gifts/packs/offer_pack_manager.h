#pragma once

#include <optional>

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/packs/offer_pack_definition.h"

/// Packs are gifts that come now and then: first those of the settings, one after the other, then
/// surprises. A pack waits until the player takes it, and the next one comes some time after that.
class OfferPackManager : public Common::Managers::Manager {
 public:
  DESCRIBE(OfferPackManager, Manager)

  /// The pack that waits for the player. None before its time.
  std::optional<OfferPackDefinition> GetCurrentOffer();
  /// It is to open by itself.
  bool ShouldShowOfferPack();
  void OnOfferPackShown();
  /// The picture of the pack that waits.
  std::shared_ptr<engine::Sprite> GetBanner() const;
  /// Gives the player what is in it, once, and answers with that. It is on disk when this returns.
  Gifts GrantCurrentPack();

  /// A new player waits for his first pack.
  void Init() override;

 private:
  OfferPackDefinition Surprise();

  PaidTimes taken_{"offerpack.taken", 1};
};
