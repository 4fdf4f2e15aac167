#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A block that is never placed itself: using it on rails spawns a train.
class SpawnTemplate : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> trainTemplate;
  /// The ids of the rail blocks on which this block can spawn its train.
  std::vector<std::uint16_t> canSpawnOnTracks;
  DESCRIBE(SpawnTemplate, DefaultVoxelEvents, trainTemplate, canSpawnOnTracks)

  /// Spawns a train from `trainTemplate` on the cell. Returns false if the cell's block isn't in
  /// `canSpawnOnTracks`.
  bool Spawn(const VoxelInfo& cell) const;
  bool OnBlockPlace(const VoxelInfo&) override { return false; }
  const engine::Template* Brings() const override { return trainTemplate.get(); }
};

}  // namespace Dunmarl
