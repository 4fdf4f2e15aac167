// Spawns wild mobs as chunks load, and despawns them as chunks unload. The spawns are seeded by
// their position, so the same mobs appear on every visit without being stored.
//
//   if (auto* mobs = MobsManager::get()) mobs->Spawn({.kind = sheep, .position = here});
#pragma once

#include <map>
#include <set>
#include <vector>

#include "common/core/random.h"
#include "mobs/mob.h"
#include "mobs/spawning/inhabitants.h"
#include "voxel/core/chunk.h"

/// Spawns and despawns the world's mobs; a component of the world's scene. The mobs that it spawns
/// are its children, so they are destroyed with the world.
class MobsManager : public engine::Component {
 public:
  /// How much farther from the spawner cell each further member of a group is placed, in units.
  static constexpr float RADIUS_CHANGE_PER_SPAWN = 2;
  static constexpr int MAX_WILD_MOBS = 60;
  /// Extra groups are added while there are fewer wild mobs than MIN_WILD_MOBS. From
  /// ENOUGH_WILD_MOBS on, only mobs with a fixed position still spawn, up to MAX_WILD_MOBS.
  static constexpr int MIN_WILD_MOBS = 32, ENOUGH_WILD_MOBS = 40;
  /// The least distance of a planned spawn from the player. Spawn itself doesn't check it.
  static constexpr float MIN_PLAYER_DISTANCE = 12;

  float spawnProbability = 1;  // the chance that a spawner cell gets a group
  /// The kind of animal that always grazes near the start of a new world.
  std::string startingFlock = "Sheep";
  int startingFlockCount = 5;
  /// The kind of mount that grazes beside the starting flock, if it lives in the world's landscape.
  std::string startingMount = "Horse";
  int startingMountCount = 2;
  /// Multiplies the size of all mobs but people, and animals' speeds and wander distances.
  float scaleEveryMobBy = 1;
  DESCRIBE(MobsManager, engine::Component, spawnProbability, startingFlock, startingFlockCount,
           startingMount, startingMountCount, scaleEveryMobBy)

  /// The manager of the loaded world; null while no world is loaded.
  static MobsManager* get();

  /// The description of one mob to spawn.
  struct PlannedSpawn {
    MobsContainer::Kind kind;
    engine::vec3 position{0};
    /// Identifies a wild mob by its spawner cell and its number in the group, so that it isn't
    /// spawned again while it is alive.
    std::optional<std::pair<Dunmarl::Index, int>> origin{};
    float randomNumber = 0;  // 0..1; the seed of a person's looks
    std::optional<float> yRotation{};
    float size = 1;
    /// True: the spawn waits while there are ENOUGH_WILD_MOBS wild mobs or more.
    bool isOptional = false;
    double spawnTime = 0;  // the earliest game time for the spawn
  };
  /// Spawns the mob at once, without checking that there is room. Returns null if the template has
  /// no Mob.
  Mob* Spawn(const PlannedSpawn& planned);
  /// Adds an existing mob, such as a pet that went wild, to the mobs that are despawned with their
  /// chunk.
  void Adopt(Mob& mob);

  /// With the chance spawnProbability, plans a group of wild mobs around `cell`, with a kind and a
  /// count from the spawn table. A chunk gets one group at most.
  void RegisterSpawnerOn(Dunmarl::Chunk& chunk, Dunmarl::Index cell);
  /// Plans a group of `countFrom` to `countTo` mobs of `kind` around `cell`, unless the chunk has a
  /// group already. Without `yRotation` (degrees), each faces a random direction.
  void RegisterCustomMobSpawner(Dunmarl::Chunk& chunk, Dunmarl::Index cell,
                                const MobsContainer::Kind& kind, int countFrom, int countTo,
                                std::optional<float> yRotation = {});

  /// All mobs in the world that were spawned or adopted here, including dying ones. Pets restored
  /// from their records are not among them unless they were adopted since.
  const std::vector<engine::Ref<Mob>>& spawnedMobs();
  /// The number of spawnedMobs that are not tamed, including people and enemies. Code that spawns
  /// more should stay below MAX_WILD_MOBS.
  int CountWildMobs();

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  using RNG = Common::Utils::DeterministicRNG;
  std::optional<Inhabitant> StartingFlock() const;
  std::optional<Inhabitant> Pick(RNG& rng, bool inWater) const;
  /// Plans `count` copies of `like` at growing distances from the cell, beginning at `radius`.
  void PlanGroup(RNG& rng, Dunmarl::Index cell, const PlannedSpawn& like, int count, float radius);
  /// Queues a spawn, which happens once the player isn't near.
  void PlanSpawn(PlannedSpawn planned);
  /// Tries a planned spawn. Returns false if it has to wait, and true if the mob was spawned or
  /// never can be.
  bool TrySpawn(const PlannedSpawn& planned);
  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  engine::Routine FindPastureNearStart();
  engine::Routine SpawnExtraGroups();
  engine::Routine SeparateOverlappingMobs();

  std::vector<Inhabitant> inhabitants_;
  std::set<Dunmarl::Index> alreadyRegisteredChunks_;
  std::optional<Dunmarl::Index> pasture_;  // the cell where `startingFlock` spawns
  std::map<std::pair<float, Dunmarl::Index>, Dunmarl::Index>
      spareCells_;  // cells for extra mob groups, by random priority and chunk; lakes come first
  std::vector<PlannedSpawn> plannedSpawns_;
  std::vector<engine::Ref<Mob>> spawnedMobs_;
  std::map<std::pair<Dunmarl::Index, int>, engine::Ref<Mob>> wildMobs_;
  double nextSpawnTime_ = 0;
};
