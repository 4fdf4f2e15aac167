#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The treasure chests of the landscape.
class ChestSettingsModule : public ModelModule {
 public:
  /// That there is a chest at a place where one can be, 0..1.
  const Setting<float> GetChestProbablity{this, "chest.spawn.probablity", 0.0005f};
  /// How much falls out: so many resources, or coins of that value.
  const Setting<int> GetChestCoins{this, "chest.currency.count", 10};
  /// 1: resources, else coins and one resource.
  const Setting<int> GetChestSpawnsResources{this, "chest.spawns.resources", 1};
};

}  // namespace Common::Managers
