// Blocks that spawn mobs.
#include "mobs/spawning/mobs_manager.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::Chunk;
using Dunmarl::Index;
using Dunmarl::VoxelInfo;

/// An invisible block that landscapes put where a group of wild mobs may spawn. The block type
/// needs `hasStartBehaviour`.
class MobsSpawnerVoxelEvents : public Dunmarl::DefaultVoxelEvents {
 public:
  DESCRIBE(MobsSpawnerVoxelEvents, Dunmarl::DefaultVoxelEvents)

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) final {
    if (auto* mobs = MobsManager::get()) Register(*mobs, chunk, chunk.InWorld(x, y, z));
  }

 protected:
  virtual void Register(MobsManager& mobs, Chunk& chunk, Index cell) const {
    mobs.RegisterSpawnerOn(chunk, cell);
  }
};
REGISTER_COMPONENT(MobsSpawnerVoxelEvents)

/// Spawns certain mobs at a certain position of a world that was built by hand.
class CustomMobSpawnerVoxelEvents : public MobsSpawnerVoxelEvents {
 public:
  std::shared_ptr<engine::Template> mobTemplate;
  int countFrom = 1, countTo = 1;
  bool randomRotation = true;
  float rotation = 0;  // degrees
  DESCRIBE(CustomMobSpawnerVoxelEvents, MobsSpawnerVoxelEvents, mobTemplate, countFrom, countTo,
           randomRotation, rotation)

 protected:
  void Register(MobsManager& mobs, Chunk& chunk, Index cell) const override {
    mobs.RegisterCustomMobSpawner(chunk, cell, mobTemplate, countFrom, countTo,
                                  randomRotation ? std::nullopt : std::optional(rotation));
  }
};
REGISTER_COMPONENT(CustomMobSpawnerVoxelEvents)

/// A mob that the player places like a block. The block is removed in the same step, so that the
/// mob is neither lost nor doubled if the game ends at that moment.
class OneTimeMobSpawnerEvents : public Dunmarl::OneTimeSpawnerEvents {
 public:
  DESCRIBE(OneTimeMobSpawnerEvents, Dunmarl::OneTimeSpawnerEvents)

  bool OnBlockPlace(const VoxelInfo& cell) override {
    auto* mobs = MobsManager::get();
    if (!mobs || !templateToSpawn) return false;
    cell.SetVoxel(0, true);
    mobs->Spawn({.kind = templateToSpawn,
                 .position = cell.Position() - engine::Up * 0.5f,
                 .randomNumber = engine::Random::Value()});
    return true;
  }
};
REGISTER_COMPONENT(OneTimeMobSpawnerEvents)
}  // namespace
