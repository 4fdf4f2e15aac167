#include "voxel/behaviours/one_time_spawner_events.h"

#include "engine/core/log.h"
#include "ports/player_port.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

namespace Dunmarl {

REGISTER_COMPONENT(OneTimeSpawnerEvents)

std::optional<engine::vec3> OneTimeSpawnerEvents::FindPlace(const VoxelInfo& cell) const {
  return cell.Position();
}

bool OneTimeSpawnerEvents::OnBlockPlace(const VoxelInfo& cell) {
  std::uint16_t block = cell.GetVoxel();
  const engine::quat turn = engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  cell.SetVoxel(Remains(), true);
  const auto place = FindPlace(cell);
  if (!templateToSpawn || !place) return false;
  SpawnInWorld(*templateToSpawn, cell, *place, turn, block);
  return true;
}

/// Lets a vehicle drop onto the ground, where it has room, beyond who places it.
class OneTimeVehicleSpawnerEvents : public OneTimeSpawnerEvents {
 public:
  DESCRIBE(OneTimeVehicleSpawnerEvents, OneTimeSpawnerEvents)

 protected:
  std::optional<engine::vec3> FindPlace(const VoxelInfo& cell) const override {
    engine::vec3 place = cell.Position();
    if (const engine::Object* player = PlayerPort::get().Body()) {
      const engine::vec3 way = place - player->Position();
      place += engine::Normalized({way.x, 0, way.z});
    }
    const auto ground = Standing::Nearest(place - engine::Up * 0.5f, {.width = 2.2f, .height = 2});
    if (!ground) return std::nullopt;
    return *ground + engine::vec3(0, 2.5f, 0);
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
