// Lets the land live: creatures come with its chunks and go with them, and are the same ones each
// time, without being stored.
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

/// In the world's scene, with all creatures below it: they end with their world.
class MobsManager : public engine::Component {
 public:
  static constexpr float RADIUS_CHANGE_PER_SPAWN = 2;  // from one of a group to the next
  static constexpr int MOST_WILD_ONES = 60;
  /// So many live around the player wherever he is; more come only to places of their own.
  static constexpr int FEWEST_WILD_ONES = 32, ENOUGH_WILD_ONES = 40;
  static constexpr float NEVER_NEARER = 12;  // than this to the player does one appear

  float spawnProbability = 1;  // of a group, for each place that the land has for one
  /// Grazes near where a new world begins.
  std::string startingFlock = "Sheep";
  int startingFlockCount = 5;
  float scaleEveryMobBy = 1;  // all but people; whoever is larger walks faster and farther
  DESCRIBE(MobsManager, engine::Component, spawnProbability, startingFlock, startingFlockCount,
           scaleEveryMobBy)

  /// None outside of a world.
  static MobsManager* get();

  /// One that is to come.
  struct PlannedSpawn {
    MobsContainer::Kind kind;
    engine::vec3 place{0};
    /// Each wild one has its own, so that it isn't made again while it lives: the cell that it
    /// comes from, and its number there.
    std::optional<std::pair<Dunmarl::Index, int>> origin{};
    float randomNumber = 0;  // 0..1, always the same for the same one
    std::optional<float> yRotation{};
    float size = 1;
    bool isAnybody = false;  // who needn't come where enough live already
    double spawnTime = 0;    // not before that
  };
  /// Now, and as it is: the caller knows that there is room.
  Mob* Spawn(const PlannedSpawn& planned);
  /// One that lives already and goes with its chunk from now on.
  void Adopt(Mob& mob);

  /// The land has a place for a group in that cell: draws which, how many, and where each stands.
  void RegisterSpawnerOn(Dunmarl::Chunk& chunk, Dunmarl::Index cell);
  /// The same for a kind and a number that are given.
  void RegisterCustomMobSpawner(Dunmarl::Chunk& chunk, Dunmarl::Index cell,
                                const MobsContainer::Kind& kind, int countFrom, int countTo,
                                std::optional<float> yRotation = {});

  /// All that it brought; pets that came back with their land aren't among them.
  const std::vector<engine::Ref<Mob>>& spawnedMobs();
  /// The same without the player's friends. Who brings more keeps them below MOST_WILD_ONES.
  int CountWildOnes();

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  using RNG = Common::Utils::DeterministicRNG;
  std::optional<Inhabitant> StartingFlock() const;
  std::optional<Inhabitant> Pick(RNG& rng, bool inWater) const;
  /// All like that one, but each at its own place.
  void PlanGroup(RNG& rng, Dunmarl::Index cell, const PlannedSpawn& like, int count, float radius);
  /// Lets it wait until the player isn't near.
  void PlanSpawn(PlannedSpawn planned);
  /// True when the plan is done with, whether one came or there is no room.
  bool Bring(const PlannedSpawn& planned);
  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  engine::Routine FindPastureNearStart();
  engine::Routine FillLonelyLand();
  engine::Routine KeepApart();

  std::vector<Inhabitant> inhabitants_;
  std::set<Dunmarl::Index> alreadyRegisteredChunks_;
  std::optional<Dunmarl::Index> pasture_;  // of the starting flock
  std::map<std::pair<float, Dunmarl::Index>, Dunmarl::Index>
      morePlaces_;  // by luck and chunk; lakes, below 0, come first
  std::vector<PlannedSpawn> plannedSpawns_;
  std::vector<engine::Ref<Mob>> spawnedMobs_;
  std::map<std::pair<Dunmarl::Index, int>, engine::Ref<Mob>> wildOnes_;
  double bringsAgain_ = 0;
};
