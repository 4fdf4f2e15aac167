#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the treasure chests in the landscape.
class ChestSettingsModule : public ModelModule {
 public:
  /// The chance, 0..1, that a suitable place has a chest.
  const Setting<float> GetChestProbablity{this, "chest.spawn.probablity", 0.0005f};
  /// The total value of the coins that a chest drops, and also the number of resources that it
  /// drops. Quest prizes use it, too.
  const Setting<int> GetChestCoins{this, "chest.currency.count", 10};
  /// 1: a chest drops resources. Any other value: it drops coins.
  const Setting<int> GetChestSpawnsResources{this, "chest.spawns.resources", 1};
  /// Whether a chest that drops resources drops coins as well.
  const Setting<bool> GetChestAlwaysHoldsCoins{this, "chest.always.coins", false};
};

}  // namespace Common::Managers
