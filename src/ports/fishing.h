#pragma once

#include "common/core/port.h"

/// What others ask of the fishing game.
struct Fishing : Common::Port<Fishing> {
  virtual ~Fishing() = default;
  /// The player saw what follows his first catch.
  virtual void FinishTutorialPopup() {}
  /// He made something: perhaps a better rod.
  virtual void OnItemCrafted(int /*craftable*/) {}
};
