#pragma once

#include <set>

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Becomes a copy of a template some seconds after it was placed, or after its chunk was loaded:
/// for vehicles that belong to a landscape. Its blocks have `hasStartBehaviour`.
class OneTimeSaveTransformSpawnerVoxelEvents : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> templateToSpawn;
  engine::vec3 spawnPositionOffset{0};
  DESCRIBE(OneTimeSaveTransformSpawnerVoxelEvents, DefaultVoxelEvents, templateToSpawn,
           spawnPositionOffset)

  const engine::Template* Brings() const override { return templateToSpawn.get(); }
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;

  /// The store's key that says that the cell's object exists. The object is stored at once, but the
  /// cell without its block only with the next save.
  static std::string GetIdentifier(const VoxelInfo& cell);

 protected:
  /// How it stands.
  virtual engine::quat Turn(const VoxelInfo& cell) const;

 private:
  engine::Routine SpawnLater(engine::vec3 position, std::uint16_t block, std::string identifier);

  std::set<std::string> waiting_;
};

}  // namespace Dunmarl
