#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings for pets: whether they are enabled, how many are free, and how many one video
/// unlocks.
class PetsSettingsModule : public ModelModule {
 public:
  bool GetPetsEnabled() const { return petsEnabled_() != 0; }
  const Setting<int> GetPetsPerAds{this, "pets.adsUnlock", 1};
  int GetFreePets() const { return contextIAP().isAdsFree ? 9999 : freePets_(); }

 private:
  const Setting<int> petsEnabled_{this, "pets.enabled", 1};
  const Setting<int> freePets_{this, "pets.freeItemsOnStart", 3};
};

}  // namespace Common::Managers
