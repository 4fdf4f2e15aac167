// Lets people live in the land: in the houses of the villages, and here and there on a walk. Each
// is the same one whenever the player comes back, without being stored.
#pragma once

#include <optional>
#include <vector>

#include "mobs/human_mob.h"
#include "voxel/core/chunk.h"

/// In the world's scene. Nobody steps out of nothing before the player's eyes, and by night people
/// of the village are at home, and the others rest where they are. Who is the player's friend goes
/// with him and isn't made again.
class People : public engine::Component {
 public:
  static constexpr int MOST = 18;            // around the player, without his friends
  static constexpr float NEVER_NEARER = 12;  // than this to the player does one appear

  float walks = 0.02f;  // share of the wild chunks where somebody is on a walk
  int firstPeople = 2;  // to be met near where a new world begins
  DESCRIBE(People, engine::Component, walks, firstPeople)

  /// None outside of a world.
  static People* get();

  /// Somebody lives there from now on, since the player invited him. He comes at once.
  void Invite(Dunmarl::Index cell);
  void Uninvite(Dunmarl::Index cell);

  void OnCreated() override;
  void OnStart() override;

 private:
  enum class Home { Door, Meadow, Mat };
  struct Resident {
    Dunmarl::Index home;
    Home kind = Home::Door;
    float seed = 0;  // 0..1: another one for each
    engine::Ref<HumanMob> here{};
    double comesAgain = 0;
  };

  void ChunkSpawned(const Dunmarl::Chunk& chunk);
  void ChunkDespawned(const Dunmarl::Chunk& chunk);
  void AddResidents(Dunmarl::Index home, int count, Home kind);
  engine::Routine ComeAndGo();
  engine::Routine FindMeetingPlace();
  bool IsDue(const Resident& resident) const;
  void Bring(Resident& resident);
  void SendHome(Resident& resident);
  static engine::Routine GoIn(engine::Ref<HumanMob> person, engine::vec3 door);

  std::vector<Resident> residents_;  // of the loaded land
  std::size_t next_ = 0;
  std::optional<Dunmarl::Index> meetingPlace_;  // of the first people
};
