#pragma once

#include "common/core/port.h"
#include "engine/core/object.h"

namespace Dunmarl {

/// Objects that stand in the world by themselves.
struct PlacedObjects : Common::Port<PlacedObjects> {
  virtual ~PlacedObjects() = default;
  /// A new one is there: it is to be stored with the world if it can be.
  virtual void RegisterTransform(engine::Object&) {}
};

}  // namespace Dunmarl
