#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A door, which opens by a quarter turn. Its blocks need `hasStartBehaviour`.
class VoxelDoorOpenClose : public VoxelEvents {
 public:
  /// A collider with a DoorTrigger, so that the player can aim at the door while it is open.
  std::shared_ptr<engine::Template> doorColliderTemplate;
  DESCRIBE(VoxelDoorOpenClose, VoxelEvents, doorColliderTemplate)
  REQUIRED(doorColliderTemplate)

  /// Opens the door if it is closed, and closes it if it is open.
  static void PerformDoorAction(const VoxelInfo& cell);

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
  bool OnMouseDown(int mouseButton, const VoxelInfo& cell) override;
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;
};

}  // namespace Dunmarl
