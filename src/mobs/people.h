// Spawns people: in the houses of towns, and here and there in the wild. They are derived from the
// world's seed, so the same people are there on every visit without being stored.
#pragma once

#include <optional>
#include <vector>

#include "mobs/human_mob.h"
#include "voxel/core/chunk.h"

/// Spawns the world's people; a component of the world's scene. Except at welcome mats, they never
/// spawn close to the player. At night townspeople go indoors and the others sit down where they
/// are. A person who is the player's friend is stored as a pet and is not spawned again.
class People : public engine::Component {
 public:
  /// With this many people spawned, not counting the player's friends, only those invited by a
  /// welcome mat still spawn.
  static constexpr int MAX_PEOPLE = 18;
  /// The minimum distance from the player at which a person spawns, in units, except at a welcome
  /// mat.
  static constexpr float MIN_PLAYER_DISTANCE = 12;

  float walks = 0.02f;  // the share of chunks outside towns that have people
  int firstPeople = 2;  // the number of people near a new world's start
  DESCRIBE(People, engine::Component, walks, firstPeople)

  /// Returns the loaded world's People component; null while no world is loaded.
  static People* get();

  /// Adds a resident at a welcome mat that the player has placed. The person usually spawns within
  /// a moment.
  void Invite(Dunmarl::Index cell);
  void Uninvite(Dunmarl::Index cell);

  void OnCreated() override;
  void OnStart() override;

 private:
  enum class Home { Door, Meadow, Mat };
  struct Resident {
    Dunmarl::Index home;
    Home kind = Home::Door;
    float seed = 0;  // 0..1; determines the person's looks and name
    engine::Ref<HumanMob> here{};
    double nextSpawnTime = 0;
  };

  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  void AddResidents(Dunmarl::Index home, int count, Home kind);
  engine::Routine UpdateResidents();
  engine::Routine FindFirstMeadow();
  bool ShouldSpawn(const Resident& resident) const;
  void Spawn(Resident& resident);
  void SendHome(Resident& resident);
  static engine::Routine EnterHouse(engine::Ref<HumanMob> person, engine::vec3 door);

  std::vector<Resident> residents_;  // everybody whose home is in a loaded chunk
  std::size_t next_ = 0;             // the index of the resident that UpdateResidents looks at next
  /// The cell near a new world's start where the world's first people (`firstPeople`) live.
  std::optional<Dunmarl::Index> firstMeadow_;
};
