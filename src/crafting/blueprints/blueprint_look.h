#pragma once

#include "engine/core/object.h"
#include "voxel/store/blueprint_data.h"

/// Draws a blueprint as a mesh centred on its object, without changing any cell of the world.
class BlueprintLook : public engine::Component {
 public:
  DESCRIBE(BlueprintLook, engine::Component)
  /// Builds the blueprint's mesh on a new child object. The voxel Engine must be running, since it
  /// has the block table.
  void Show(const Dunmarl::BlueprintData& blueprint);
};
