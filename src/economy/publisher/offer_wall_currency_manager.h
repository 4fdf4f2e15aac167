#pragma once

#include <string>

#include "framework/managers/manager.h"

/// Counts what the player earns on a publisher's offer wall as watched videos.
class OfferWallCurrencyManager : public Common::Managers::Manager {
 public:
  /// The store key of the player's point balance on the offer wall, as it was last seen.
  std::string lastBalanceId = "offerwall.last.balance.value";
  DESCRIBE(OfferWallCurrencyManager, Manager, lastBalanceId)

  /// Takes the player's point balance from the offer wall's library, and counts the gain since the
  /// last call as watched videos: one video for as many points as a video unlocks blocks.
  void CurrencyBalanceResponse(const std::string& currencyName, int balance);

  void Init() override {}
};
