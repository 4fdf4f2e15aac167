#include "voxel/behaviours/one_time_spawner_events.h"

#include <algorithm>
#include <array>

#include "engine/core/log.h"
#include "ports/player_port.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

namespace Dunmarl {

REGISTER_COMPONENT(OneTimeSpawnerEvents)

std::optional<engine::vec3> OneTimeSpawnerEvents::FindSpawnPosition(const VoxelInfo& cell) const {
  return cell.Position();
}

bool OneTimeSpawnerEvents::OnBlockPlace(const VoxelInfo& cell) {
  std::uint16_t block = cell.GetVoxel();
  const engine::quat turn = engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  cell.SetVoxel(GetLeftoverBlock(cell), true);
  const auto position = FindSpawnPosition(cell);
  if (!templateToSpawn || !position) return false;
  SpawnInWorld(*templateToSpawn, cell, *position, turn, block);
  return true;
}

/// Spawns a vehicle a little above the nearest ground with enough room.
class OneTimeVehicleSpawnerEvents : public OneTimeSpawnerEvents {
 public:
  float width = 2.2f;  // the width of the room that the vehicle needs, in units
  /// How many units behind the block the vehicle spawns, as seen by the player who places it. That
  /// keeps a long vehicle from touching him.
  float distance = 1;
  DESCRIBE(OneTimeVehicleSpawnerEvents, OneTimeSpawnerEvents, width, distance)

 protected:
  std::optional<engine::vec3> FindSpawnPosition(const VoxelInfo& cell) const override {
    engine::vec3 position = cell.Position();
    if (const engine::Object* player = PlayerPort::get().Body()) {
      const engine::vec3 fromPlayer = position - player->Position();
      position += distance * engine::Normalized({fromPlayer.x, 0, fromPlayer.z});
    }
    const auto ground =
        Standing::Nearest(position - engine::Up * 0.5f, {.width = width, .height = 2});
    if (!ground) return std::nullopt;
    // Dropped from up high, a vehicle lands well on a slope. Under a ceiling it begins lower, or it
    // would end up on top of that.
    constexpr float High = 2.5f, Low = 1.25f, OpenHeight = 4;  // units above the ground
    const bool isOpen = Standing::Fits(*ground, {.width = width, .height = OpenHeight});
    return *ground + engine::Up * (isOpen ? High : Low);
  }
};
REGISTER_COMPONENT(OneTimeVehicleSpawnerEvents)

/// Spawns a boat on the nearest water that is large enough, or else on the water above the block.
class OneTimeBoatSpawnerEvents : public OneTimeSpawnerEvents {
 public:
  DESCRIBE(OneTimeBoatSpawnerEvents, OneTimeSpawnerEvents)

 protected:
  static bool IsWater(const VoxelInfo& cell) {
    return cell && cell.GetVoxel() == Engine::usefulIDs.waterBlockID;
  }

  std::uint16_t GetLeftoverBlock(const VoxelInfo& cell) const override {
    using enum Direction;
    const bool wet = std::ranges::any_of(std::array{up, left, right, forward, back},
                                         [&](Direction side) { return IsWater(cell.Next(side)); });
    return wet ? Engine::usefulIDs.waterBlockID : std::uint16_t(0);
  }

  std::optional<engine::vec3> FindSpawnPosition(const VoxelInfo& cell) const override {
    const Standing::Body hull{.width = 3, .height = 1, .element = Standing::Element::Water};
    const auto wide = Standing::Nearest(cell.Position() - engine::Up * 0.5f, hull);
    VoxelInfo water =
        wide ? Engine::PositionToVoxelInfo(*wide + engine::Up * 0.5f) : cell.Next(Direction::up);
    if (!IsWater(water)) {
      engine::Log::Warning("Can't place block on non-water voxel");
      return std::nullopt;
    }
    while (IsWater(water.Next(Direction::up))) water = water.Next(Direction::up);
    return water.Position() + engine::vec3(0, 1.6f, 0);
  }
};
REGISTER_COMPONENT(OneTimeBoatSpawnerEvents)

}  // namespace Dunmarl
