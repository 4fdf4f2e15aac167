#pragma once

#include "common/core/port.h"

/// The events that other features report to the fishing game.
struct Fishing : Common::Port<Fishing> {
  virtual ~Fishing() = default;
  /// Records that the player has seen the popup that follows the fishing tutorial.
  virtual void FinishTutorialPopup() {}
  /// Equips the rod or enables the fishing upgrade that the player has just crafted. Other
  /// craftables are ignored.
  virtual void OnItemCrafted(int /*craftable*/) {}
};
