#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Settings for what tickets buy and what they cost.
class TicketsModule : public ModelModule {
 public:
  const Setting<int> GetBlueprintUnlockPrice{this, "tickets.per.blueprint.unlock", 5};
  const Setting<int> GetFillBlueprintPrice{this, "tickets.per.blueprint.fill", 15};
  /// The number of tickets in one bundle, whether it is bought with coins or earned with a video.
  const Setting<int> GetTicketsForAd{this, "tickets.per.ad", 20};
  /// The price in coins of one bundle of tickets; 0 makes the bundle a video's reward.
  const Setting<int> GetCoinsForTickets{this, "tickets.price", 0};
  const Setting<int> GetTicketsForEntrance{this, "tickets.entrance.fee", 1};
};

}  // namespace Common::Managers
