#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A block that is held in the hand but never placed: a train is put onto rails instead.
class SpawnTemplate : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> trainTemplate;
  std::vector<std::uint16_t> canSpawnOnTracks;  // block ids
  DESCRIBE(SpawnTemplate, DefaultVoxelEvents, trainTemplate, canSpawnOnTracks)

  /// False, and nothing happens, if the cell holds no such rails.
  bool Spawn(const VoxelInfo& cell) const;
  bool OnBlockPlace(const VoxelInfo&) override { return false; }
  const engine::Template* Brings() const override { return trainTemplate.get(); }
};

}  // namespace Dunmarl
