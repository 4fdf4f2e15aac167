#pragma once

#include "voxel/behaviours/template_spawner_voxel_events.h"

namespace Dunmarl {

/// One of two blocks that the player switches between, such as a lamp that is on or off.
class SwitchVoxelEvents : public TemplateSpawnerVoxelEvents {
 public:
  std::uint16_t voxelToSwitch = 0;
  DESCRIBE(SwitchVoxelEvents, TemplateSpawnerVoxelEvents, voxelToSwitch)

  /// Writes the block `voxelToSwitch` into the cell. The caller must rebuild the chunk's mesh.
  void Switch(const VoxelInfo& cell) const;
  /// Returns the block id that the inventory lists for this pair of switchable blocks: `block`, or
  /// `voxelToSwitch` if `block` has no category.
  std::uint16_t PlacedAs(std::uint16_t block) const override;
};

}  // namespace Dunmarl
