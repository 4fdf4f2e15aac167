/*
 * Declares the numbered settings of the hospital, one group for each illness and one for each
 * piece of equipment, with the values that the hospital port reports. The getters in the header
 * build their keys with the same KeyFor, so an index means the same list entry on both sides.
 */
#include "minigames/hospital/hospital_module.h"

#include "framework/config/model_manager.h"
#include "ports/hospital.h"

namespace Common::Managers {

REGISTER_MODULE(HospitalModule)

HospitalModule::HospitalModule() {
  // The lengths of these two lists decide which keys exist: the third illness, at index 2, gets
  // hospital.patient.gold.value.2.
  const auto patients = Hospital::get().GetPatientValues();
  const auto items = Hospital::get().GetItemValues();
  for (int i = 0; i < std::ssize(patients); ++i) {
    Declare(KeyFor("patient.gold.value", i), patients[i].goldValue);
    Declare(KeyFor("patient.prestige.value", i), patients[i].prestigeValue);
    Declare(KeyFor("patient.item.needed.to.heal", i), patients[i].itemNeededToHeal);
  }
  for (int i = 0; i < std::ssize(items); ++i) {
    Declare(KeyFor("item.base.price", i), items[i].basePrice);
    Declare(KeyFor("item.base.upgrade.price", i), items[i].baseUpgradePrice);
    Declare(KeyFor("item.prestige.level.requirement", i), items[i].prestigeRequirement);
    Declare(KeyFor("item.prestige.on.unlock", i), items[i].prestigeOnUnlock);
  }
}

const HospitalModule& HospitalModule::Current() { return ModelManager::Of<HospitalModule>(); }

}  // namespace Common::Managers
