#pragma once

#include "common/core/port.h"

/// What a publisher may show between two screens. Without one nothing is ever shown.
struct Advertising : Common::Port<Advertising> {
  virtual ~Advertising() = default;
  /// The rules say that an advertisement is due. False: none was shown.
  virtual bool ShowDue() { return false; }
};
