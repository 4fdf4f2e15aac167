#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The treasure chests of the landscape.
class ChestSettingsModule : public ModelModule {
 public:
  /// That there is a chest at a place where one can be, 0..1.
  const Setting<float> GetChestProbablity{this, "chest.spawn.probablity", 0.0005f};
  /// How much falls out: coins of that value, and as many resources.
  const Setting<int> GetChestCoins{this, "chest.currency.count", 10};
  /// 1: a chest drops resources. Any other value: it drops coins.
  const Setting<int> GetChestSpawnsResources{this, "chest.spawns.resources", 1};
  /// Whether a chest that drops resources drops coins as well.
  const Setting<bool> GetChestAlwaysHoldsCoins{this, "chest.always.coins", false};
};

}  // namespace Common::Managers
