// Spawns wild mobs as chunks load, and despawns them as chunks unload. The spawns are seeded by
// their position, so the same mobs appear on every visit without being stored.
//
//   if (auto* mobs = MobsManager::get()) mobs->Spawn({.kind = sheep, .place = here});
#pragma once

#include <map>
#include <set>
#include <vector>

#include "common/core/random.h"
#include "mobs/mob.h"
#include "mobs/spawning/inhabitants.h"
#include "voxel/core/chunk.h"

/// A component of the world's scene. The mobs that it spawns are its children, so they are
/// destroyed with the world.
class MobsManager : public engine::Component {
 public:
  static constexpr float RADIUS_CHANGE_PER_SPAWN = 2;  // the spacing of a group's members
  static constexpr int MOST_WILD_ONES = 60;
  /// Extra groups are added while there are fewer wild mobs than FEWEST. From ENOUGH on, only mobs
  /// with a fixed place still spawn, up to MOST.
  static constexpr int FEWEST_WILD_ONES = 32, ENOUGH_WILD_ONES = 40;
  static constexpr float NEVER_NEARER = 12;  // the least distance of a spawn from the player

  float spawnProbability = 1;  // the chance that a spawner cell gets a group
  /// The kind of animal that always grazes near the start of a new world.
  std::string startingFlock = "Sheep";
  int startingFlockCount = 5;
  float scaleEveryMobBy = 1;  // scales the size, speed and range of all mobs but people
  DESCRIBE(MobsManager, engine::Component, spawnProbability, startingFlock, startingFlockCount,
           scaleEveryMobBy)

  /// Returns null while no world is loaded.
  static MobsManager* get();

  /// The description of one mob to spawn.
  struct PlannedSpawn {
    MobsContainer::Kind kind;
    engine::vec3 place{0};
    /// Identifies a wild mob by its spawner cell and its number in the group, so that it isn't
    /// spawned again while it is alive.
    std::optional<std::pair<Dunmarl::Index, int>> origin{};
    float randomNumber = 0;  // 0..1; the seed of a person's looks
    std::optional<float> yRotation{};
    float size = 1;
    bool isOptional = false;  // true if it is skipped while there are ENOUGH_WILD_ONES
    double spawnTime = 0;     // the earliest game time for the spawn
  };
  /// Spawns the mob at once, without checking that there is room. Returns null if the template has
  /// no Mob.
  Mob* Spawn(const PlannedSpawn& planned);
  /// Adds an existing mob, such as a pet that went wild, to the mobs that are despawned with their
  /// chunk.
  void Adopt(Mob& mob);

  /// Called for a spawner cell: picks a kind and a count from the spawn table, and plans the
  /// group's spawns. A chunk gets one group at most.
  void RegisterSpawnerOn(Dunmarl::Chunk& chunk, Dunmarl::Index cell);
  /// Like RegisterSpawnerOn, but with a given kind and count.
  void RegisterCustomMobSpawner(Dunmarl::Chunk& chunk, Dunmarl::Index cell,
                                const MobsContainer::Kind& kind, int countFrom, int countTo,
                                std::optional<float> yRotation = {});

  /// All living mobs that were spawned or adopted here. Pets restored from their records are not
  /// among them.
  const std::vector<engine::Ref<Mob>>& spawnedMobs();
  /// The number of spawnedMobs that are not tamed. Code that spawns more should stay below
  /// MOST_WILD_ONES.
  int CountWildOnes();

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
  engine::Routine FillLonelyLand();
  engine::Routine KeepApart();

  std::vector<Inhabitant> inhabitants_;
  std::set<Dunmarl::Index> alreadyRegisteredChunks_;
  std::optional<Dunmarl::Index> pasture_;  // the cell of the starting flock
  std::map<std::pair<float, Dunmarl::Index>, Dunmarl::Index>
      sparePlaces_;  // spare spawn cells, by random priority and chunk; lakes come first
  std::vector<PlannedSpawn> plannedSpawns_;
  std::vector<engine::Ref<Mob>> spawnedMobs_;
  std::map<std::pair<Dunmarl::Index, int>, engine::Ref<Mob>> wildOnes_;
  double nextSpawnTime_ = 0;
};
