#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// How the player comes to more pets.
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
