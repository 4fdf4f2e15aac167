#include "voxel/behaviours/one_time_save_transform_spawner_voxel_events.h"

#include "engine/core/log.h"
#include "engine/store/store.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(OneTimeSaveTransformSpawnerVoxelEvents)

std::string OneTimeSaveTransformSpawnerVoxelEvents::GetIdentifier(const VoxelInfo& cell) {
  return "oneTimeSpawn." + Engine::WorldPath + "." + cell.GetGlobalIndex();
}

bool OneTimeSaveTransformSpawnerVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  engine::Store::Delete(GetIdentifier(cell));
  return templateToSpawn != nullptr;
}

void OneTimeSaveTransformSpawnerVoxelEvents::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  VoxelInfo cell({x, y, z}, chunk);
  std::string identifier = GetIdentifier(cell);
  // The store holds 1 for a block that has spawned its object already. Such a block is only back
  // because its removal wasn't saved, so it is removed again.
  if (engine::Store::GetInt(identifier) == 1)
    cell.SetVoxel(0, true);
  else if (templateToSpawn && waiting_.insert(identifier).second)
    StartRoutine(SpawnLater(cell.Position(), cell.GetVoxel(), identifier));
}

engine::quat OneTimeSaveTransformSpawnerVoxelEvents::Turn(const VoxelInfo& cell) const {
  return engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
}

engine::Routine OneTimeSaveTransformSpawnerVoxelEvents::SpawnLater(engine::vec3 position,
                                                                   std::uint16_t block,
                                                                   std::string identifier) {
  co_await engine::Seconds(5);
  waiting_.erase(identifier);
  VoxelInfo cell = Engine::PositionToVoxelInfo(position);
  // Nothing is spawned if the block was dug or unloaded during the wait.
  if (cell.GetVoxel() != block || GetIdentifier(cell) != identifier) co_return;
  engine::Log::Info("spawning: ", templateToSpawn->Prototype().Name());
  engine::Store::Transaction([&] {
    SpawnInWorld(*templateToSpawn, cell, position + spawnPositionOffset, Turn(cell), block);
    engine::Store::Set(identifier, 1);
  });
  cell.SetVoxel(0, true);
}

/// Spawns a train that faces along the rails below the block.
class TrainSpawnerVoxelEvents : public OneTimeSaveTransformSpawnerVoxelEvents {
 public:
  DESCRIBE(TrainSpawnerVoxelEvents, OneTimeSaveTransformSpawnerVoxelEvents)

 protected:
  engine::quat Turn(const VoxelInfo& cell) const override {
    VoxelInfo below = cell.Next(Direction::down);
    auto* rails = below.GetVoxelType().Owner().Get<AutoConnectionRailsVoxelEvents>();
    if (!rails || rails->inOutDirections.empty())
      return OneTimeSaveTransformSpawnerVoxelEvents::Turn(cell);
    return engine::LookRotation(rails->GetInOutDirections(below.GetVoxelRotation())[0]);
  }
};
REGISTER_COMPONENT(TrainSpawnerVoxelEvents)

}  // namespace Dunmarl
