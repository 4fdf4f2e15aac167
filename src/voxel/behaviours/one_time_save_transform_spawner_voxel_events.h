#pragma once

#include <set>

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A block that is replaced by a copy of a template five seconds after it is placed or its chunk is
/// loaded. It spawns the vehicles of generated terrain. Its blocks need `hasStartBehaviour`.
class OneTimeSaveTransformSpawnerVoxelEvents : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> templateToSpawn;
  engine::vec3 spawnPositionOffset{0};
  DESCRIBE(OneTimeSaveTransformSpawnerVoxelEvents, DefaultVoxelEvents, templateToSpawn,
           spawnPositionOffset)

  const engine::Template* Brings() const override { return templateToSpawn.get(); }
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;

  /// Returns the store's key of the flag "this cell has spawned its object". The flag prevents a
  /// second spawn, since the object is saved at once but the emptied cell only with the next save.
  static std::string GetIdentifier(const VoxelInfo& cell);

 protected:
  /// Returns the rotation of the spawned object.
  virtual engine::quat Turn(const VoxelInfo& cell) const;

 private:
  engine::Routine SpawnLater(engine::vec3 position, std::uint16_t block, std::string identifier);

  std::set<std::string> waiting_;
};

}  // namespace Dunmarl
