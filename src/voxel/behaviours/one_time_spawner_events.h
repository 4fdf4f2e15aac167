// Blocks that turn into an object, such as a vehicle, as soon as they are placed.
#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Spawns a copy of a template where the block was placed. The copy is stored with the world.
class OneTimeSpawnerEvents : public VoxelEvents {
 public:
  std::shared_ptr<engine::Template> templateToSpawn;
  DESCRIBE(OneTimeSpawnerEvents, VoxelEvents, templateToSpawn)

  const engine::Template* Brings() const override { return templateToSpawn.get(); }
  bool OnBlockPlace(const VoxelInfo& cell) override;

 protected:
  /// Returns where to spawn the object for a block placed in `cell`, or none if it has no room
  /// there.
  virtual std::optional<engine::vec3> FindSpawnPosition(const VoxelInfo& cell) const;
  /// Returns the block id that is left in the cell in place of the placed block; 0 is empty.
  virtual std::uint16_t GetLeftoverBlock(const VoxelInfo& /*cell*/) const { return 0; }
};

}  // namespace Dunmarl
