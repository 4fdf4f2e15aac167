#pragma once

#include <vector>

#include "common/core/port.h"

/// The hospital, and the values that its scene gives to the kinds of patients and to the equipment.
struct Hospital : Common::Port<Hospital> {
  virtual ~Hospital() = default;

  struct Patient {
    int goldValue, prestigeValue, itemNeededToHeal;
  };
  struct Item {
    int basePrice, baseUpgradePrice, prestigeRequirement, prestigeOnUnlock;
  };
  virtual std::vector<Patient> patients() { return {}; }
  virtual std::vector<Item> items() { return {}; }
};
