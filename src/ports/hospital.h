#pragma once

#include <vector>

#include "common/core/port.h"

namespace engine {
class Object;
}

/// The hospital edition's game. In other editions nobody is ill, and the lists are empty.
struct Hospital : Common::Port<Hospital> {
  virtual ~Hospital() = default;

  struct PatientValues {
    int goldValue, prestigeValue, itemNeededToHeal;
  };
  struct ItemValues {
    int basePrice, baseUpgradePrice, prestigeRequirement, prestigeOnUnlock;
  };
  /// Returns the prizes and the needed equipment of each kind of patient, as the scene sets them.
  virtual std::vector<PatientValues> GetPatientValues() { return {}; }
  virtual std::vector<ItemValues> GetItemValues() { return {}; }

  /// Makes a creature that has just spawned a patient, if the hospital treats its kind.
  virtual void AddPatient(engine::Object& /*creature*/) {}
  /// Adds to the hospital's prestige if the block that the player has just crafted gives any.
  virtual void OnItemCrafted(const engine::Object& /*block*/) {}
  /// True for a patient that isn't cured yet. The player can only cure it, not tame it or talk with
  /// it.
  virtual bool IsIll(const engine::Object& /*creature*/) { return false; }
};
