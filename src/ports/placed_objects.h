#pragma once

#include "common/core/port.h"
#include "engine/core/object.h"

namespace Dunmarl {

/// Keeps the objects that are placed in the world but belong to no cell, such as vehicles.
struct PlacedObjects : Common::Port<PlacedObjects> {
  virtual ~PlacedObjects() = default;
  /// Called for a newly spawned object, so that it is saved with the world if it has a component
  /// for that.
  virtual void RegisterTransform(engine::Object&) {}
};

}  // namespace Dunmarl
