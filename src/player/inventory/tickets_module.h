#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Prices and gifts in tickets.
class TicketsModule : public ModelModule {
 public:
  const Setting<int> GetBlueprintUnlockPrice{this, "tickets.per.blueprint.unlock", 5};
  const Setting<int> GetFillBlueprintPrice{this, "tickets.per.blueprint.fill", 15};
  /// That the player is offered when he has too few, and how many coins they cost.
  const Setting<int> GetTicketsForAd{this, "tickets.per.ad", 20};
  const Setting<int> GetCoinsForTickets{this, "tickets.price", 0};
  const Setting<int> GetTicketsForEntrance{this, "tickets.entrance.fee", 1};
};

}  // namespace Common::Managers
