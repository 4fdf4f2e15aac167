#pragma once

#include "framework/config/model_module.h"
#include "ports/crafting.h"

namespace Common::Managers {

/// The settings that switch parts of crafting on and off.
class CraftingSettings : public ModelModule {
 public:
  CraftingSettings() {
    for (int id : CraftingCatalogue::get().ResourceIds()) Declare(keyResourcePerAd(id), 1);
  }

  const Setting<bool> IsResourcesPerAdEnabled{this, "crafting.resources.for.ad.enabled", true};
  const Setting<bool> IsCraftingEnabled{this, "crafting.enabled", true};
  const Setting<bool> AreBlueprintsEnabled{this, "blueprints.enabled", true};
  /// True if the recipes are sorted into tabs.
  const Setting<bool> AreCategoriesEnabled{this, "crafting.categories.enabled", true};
  int GetResourceAmountPerAd(int resourceId) const {
    return settings().GetInt(keyResourcePerAd(resourceId), 1);
  }

 private:
  static std::string keyResourcePerAd(int resourceId) {
    return "crafting.resource.per.ad." + std::to_string(resourceId);
  }
};

}  // namespace Common::Managers
