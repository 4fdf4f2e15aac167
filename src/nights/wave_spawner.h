#pragma once

#include <functional>
#include <optional>

#include "engine/core/template.h"

class Mob;

namespace Gameplay {

/// One kind of monster in a wave.
struct MonsterConfig {
  std::shared_ptr<engine::Template> monsterTemplate;
  /// How many monsters of this kind spawn; with useMonsterCountsAsWeight, the kind's weight in the
  /// random choice.
  int monsterCount = 1;
  DESCRIBE(MonsterConfig, void, monsterTemplate, monsterCount)
  REQUIRED(monsterTemplate)
};
/// One wave: the monsters of one night.
struct MonsterSpawnConfig {
  std::vector<MonsterConfig> monsterConfigs;
  int monsterCount = 0;  // the size of the wave; read only with useMonsterCountsAsWeight
  int packSize = 1;      // the number of monsters that spawn together
  DESCRIBE(MonsterSpawnConfig, void, monsterConfigs, monsterCount, packSize)
};

/// The wave that a night has in the list of waves.
struct Turn {
  int wave = 0;  // the index in the list of waves
  int loop = 0;  // the number of completed passes through the waves that repeat
  /// The wave of `night`, counted from 0. Of a list of `waves` waves, the first `initial` are
  /// played once and the others repeat.
  static Turn Of(int night, int waves, int initial);
};

/// All enemies in the world, including those that are just dying.
std::vector<Mob*> Enemies();

/// Spawns the monsters of one wave, pack by pack, evenly spread over some time.
class WaveSpawner {
 public:
  /// Returns a spawn position for the monster, or none if there is no good one at the moment.
  using FindPosition = std::function<std::optional<engine::vec3>(const engine::Template& monster)>;

  /// Starts a wave: chooses its monsters, and `extra` more at random. Their packs fall due evenly
  /// within `seconds`.
  void Start(const MonsterSpawnConfig& wave, bool countsAreWeights, int extra, float seconds);
  /// Call it in every frame. It spawns the next monster if that is due and `maySpawn` is true.
  void Update(bool maySpawn, const FindPosition& findPosition);
  /// Lets the next pack of monsters spawn without waiting for its time.
  void SkipWait();

  bool HasMonstersLeft() const { return !waiting_.empty(); }
  /// True if the last search for a spawn position failed, as it does for a player who has dug in.
  bool IsBlocked() const { return isBlocked_; }

 private:
  float NextPackTime() const { return interval_ * float(spawnIndex_ - spawnIndex_ % packSize_); }

  std::vector<std::shared_ptr<engine::Template>> waiting_;  // the monsters still to be spawned
  int spawnIndex_ = 0, packSize_ = 1;
  float nightTimer_ = 0;  // seconds since the wave started
  float interval_ = 0;    // seconds per monster; packs spawn `packSize_` times this far apart
  /// The value of `nightTimer_` at which a failed search for a spawn position is retried.
  float nextSearchTime_ = 0;
  bool isBlocked_ = false;
};

}  // namespace Gameplay
