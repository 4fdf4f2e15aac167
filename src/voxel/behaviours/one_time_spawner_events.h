// Blocks that give way to what they stand for as soon as they are placed.
#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Puts a copy of a template where the block was placed, and has it stored with the world.
class OneTimeSpawnerEvents : public VoxelEvents {
 public:
  std::shared_ptr<engine::Template> templateToSpawn;
  DESCRIBE(OneTimeSpawnerEvents, VoxelEvents, templateToSpawn)

  const engine::Template* Brings() const override { return templateToSpawn.get(); }
  bool OnBlockPlace(const VoxelInfo& cell) override;

 protected:
  /// Where it is to stand; none if it can't be there.
  virtual std::optional<engine::vec3> FindPlace(const VoxelInfo& cell) const;
  /// The block that is left in the cell.
  virtual std::uint16_t Remains(const VoxelInfo& /*cell*/) const { return 0; }
};

}  // namespace Dunmarl
