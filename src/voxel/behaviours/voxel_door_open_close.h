#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A door: it opens by a quarter turn. Its blocks have `hasStartBehaviour`.
class VoxelDoorOpenClose : public VoxelEvents {
 public:
  /// With a DoorTrigger, so that doors can be aimed at while they are open.
  std::shared_ptr<engine::Template> doorColliderTemplate;
  DESCRIBE(VoxelDoorOpenClose, VoxelEvents, doorColliderTemplate)
  REQUIRED(doorColliderTemplate)

  static void PerformDoorAction(const VoxelInfo& cell);

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
  bool OnMouseDown(int mouseButton, const VoxelInfo& cell) override;
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;
};

}  // namespace Dunmarl
