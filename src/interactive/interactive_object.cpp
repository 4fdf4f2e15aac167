/*
 * Ties an object to its block's cell and tests points against its collider.
 */
#include "interactive/interactive_object.h"

#include "engine/bodies/colliders.h"

REGISTER_COMPONENT(InteractiveObject)

bool InteractiveObject::Contains(engine::vec3 point) const {
  const auto* space = Owner().GetInChildren<engine::Collider>();
  // Without a collider, no point counts as inside.
  return space && space->WorldBounds().Contains(point);
}

void InteractiveObject::SetCell(const Dunmarl::VoxelInfo& cell) {
  voxelInfo = cell;
  Owner().SetAngles({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  Init();
}
