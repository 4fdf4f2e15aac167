#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Settings for what tickets buy and what they cost.
class TicketsModule : public ModelModule {
 public:
  const Setting<int> GetBlueprintUnlockPrice{this, "tickets.per.blueprint.unlock", 5};
  const Setting<int> GetFillBlueprintPrice{this, "tickets.per.blueprint.fill", 15};
  /// How many tickets one offer brings, and its price in coins.
  const Setting<int> GetTicketsForAd{this, "tickets.per.ad", 20};
  const Setting<int> GetCoinsForTickets{this, "tickets.price", 0};
  const Setting<int> GetTicketsForEntrance{this, "tickets.entrance.fee", 1};
};

}  // namespace Common::Managers
