#include "minigames/hospital/hospital_module.h"

namespace Common::Managers {

REGISTER_MODULE(HospitalModule)

HospitalModule::HospitalModule() {
  if (!tables) return;
  Tables all = tables();
  for (int i = 0; i < std::ssize(all.patients); ++i) {
    Declare(KeyFor("patient.gold.value", i), all.patients[i].goldValue);
    Declare(KeyFor("patient.prestige.value", i), all.patients[i].prestigeValue);
    Declare(KeyFor("patient.item.needed.to.heal", i), all.patients[i].itemNeededToHeal);
  }
  for (int i = 0; i < std::ssize(all.items); ++i) {
    Declare(KeyFor("item.base.price", i), all.items[i].basePrice);
    Declare(KeyFor("item.base.upgrade.price", i), all.items[i].baseUpgradePrice);
    Declare(KeyFor("item.prestige.level.requirement", i), all.items[i].prestigeRequirement);
    Declare(KeyFor("item.prestige.on.unlock", i), all.items[i].prestigeOnUnlock);
  }
}

}  // namespace Common::Managers
