#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A changing room, where the player gets other clothes. Its blocks have `hasStartBehaviour`.
class VoxelChangeClothes : public VoxelEvents {
 public:
  /// With a DoorTrigger, and the halo as its first child.
  std::shared_ptr<engine::Template> changeRoomColliderTemplate;
  DESCRIBE(VoxelChangeClothes, VoxelEvents, changeRoomColliderTemplate)
  REQUIRED(changeRoomColliderTemplate)

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
  bool OnMouseDown(int mouseButton, const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;
};

}  // namespace Dunmarl
