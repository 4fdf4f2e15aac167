#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A changing room, where the player gets other clothes. Its blocks need `hasStartBehaviour`.
class VoxelChangeClothes : public VoxelEvents {
 public:
  /// The template of the changing room's collider. It needs a DoorTrigger, and its first child is
  /// the room's halo effect.
  std::shared_ptr<engine::Template> changeRoomColliderTemplate;
  DESCRIBE(VoxelChangeClothes, VoxelEvents, changeRoomColliderTemplate)
  REQUIRED(changeRoomColliderTemplate)

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
  bool OnMouseDown(int mouseButton, const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;
};

}  // namespace Dunmarl
