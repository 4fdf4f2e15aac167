#include "voxel/behaviours/one_time_spawner_events.h"

#include "engine/core/log.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(OneTimeSpawnerEvents)

std::optional<engine::vec3> OneTimeSpawnerEvents::FindPlace(const VoxelInfo& cell) const {
  return cell.Position();
}

bool OneTimeSpawnerEvents::OnBlockPlace(const VoxelInfo& cell) {
  auto place = FindPlace(cell);
  if (!templateToSpawn || !place) return false;
  std::uint16_t block = cell.GetVoxel();
  cell.SetVoxel(Remains(), true);
  SpawnInWorld(*templateToSpawn, cell, *place, engine::NoTurn, block);
  return true;
}

/// Lets a vehicle drop onto the ground.
class OneTimeVehicleSpawnerEvents : public OneTimeSpawnerEvents {
 public:
  DESCRIBE(OneTimeVehicleSpawnerEvents, OneTimeSpawnerEvents)

 protected:
  std::optional<engine::vec3> FindPlace(const VoxelInfo& cell) const override {
    return cell.Position() + engine::vec3(0, 2, 0);
  }
};
REGISTER_COMPONENT(OneTimeVehicleSpawnerEvents)

/// Puts a boat onto the water above.
class OneTimeBoatSpawnerEvents : public OneTimeSpawnerEvents {
 public:
  DESCRIBE(OneTimeBoatSpawnerEvents, OneTimeSpawnerEvents)

 protected:
  std::uint16_t Remains() const override { return Engine::usefulIDs.waterBlockID; }

  std::optional<engine::vec3> FindPlace(const VoxelInfo& cell) const override {
    VoxelInfo above = cell.Next(Direction::up);
    if (above.GetVoxel() != Engine::usefulIDs.waterBlockID) {
      engine::Log::Warning("Can't place block on non-water voxel");
      return std::nullopt;
    }
    engine::vec3 surface = above.Position();
    for (; above.GetVoxel() == Engine::usefulIDs.waterBlockID; above = above.Next(Direction::up))
      surface = above.Position() + engine::Up;
    return surface + engine::vec3(0, 0.6f, 0);
  }
};
REGISTER_COMPONENT(OneTimeBoatSpawnerEvents)

}  // namespace Dunmarl
