#pragma once

#include <vector>

#include "common/core/port.h"

namespace engine {
class Object;
}

/// The hospital, and the values that its scene gives to the kinds of patients and to the equipment.
struct Hospital : Common::Port<Hospital> {
  virtual ~Hospital() = default;

  struct PatientValues {
    int goldValue, prestigeValue, itemNeededToHeal;
  };
  struct ItemValues {
    int basePrice, baseUpgradePrice, prestigeRequirement, prestigeOnUnlock;
  };
  virtual std::vector<PatientValues> GetPatientValues() { return {}; }
  virtual std::vector<ItemValues> GetItemValues() { return {}; }

  /// Where there is a hospital, everybody that it heals is born ill.
  virtual void AddPatient(engine::Object& /*creature*/) {}
  /// Some things make a hospital famous.
  virtual void OnItemCrafted(const engine::Object& /*block*/) {}
  /// Who is ill wants nothing but to be healed.
  virtual bool IsIll(const engine::Object& /*creature*/) { return false; }
};
