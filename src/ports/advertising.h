#pragma once

#include "common/core/port.h"

/// What a publisher may show between two screens. Without one nothing is ever shown.
struct Advertising : Common::Port<Advertising> {
  virtual ~Advertising() = default;
  /// There may be some, so that the player can wish to be rid of them.
  virtual bool IsThere() { return false; }
  /// The rules say that an advertisement is due. False: none was shown.
  virtual bool ShowDue() { return false; }
};
