#pragma once

#include "common/core/port.h"

/// The events that other features report to the fishing game.
struct Fishing : Common::Port<Fishing> {
  virtual ~Fishing() = default;
  /// Called when the player has seen the popup that follows the fishing tutorial.
  virtual void FinishTutorialPopup() {}
  /// Called when the player has crafted something, which may be a better rod.
  virtual void OnItemCrafted(int /*craftable*/) {}
};
