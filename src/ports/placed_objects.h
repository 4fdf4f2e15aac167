#pragma once

#include "common/core/port.h"
#include "engine/core/object.h"

namespace Dunmarl {

/// Keeps the objects that are placed in the world but belong to no cell, such as vehicles.
struct PlacedObjects : Common::Port<PlacedObjects> {
  virtual ~PlacedObjects() = default;
  /// Has a newly placed object saved with the world. Does nothing if it has no SaveTransform.
  virtual void RegisterTransform(engine::Object&) {}
};

}  // namespace Dunmarl
