#pragma once

#include "engine/core/object.h"
#include "voxel/store/blueprint_data.h"

/// Shows a building without touching a cell of the world. Its middle cell is where the object is.
class BlueprintLook : public engine::Component {
 public:
  DESCRIBE(BlueprintLook, engine::Component)
  /// Needs a running Engine, for its blocks.
  void Show(const Dunmarl::BlueprintData& blueprint);
};
