#include "nights/wave_spawner.h"

#include "combat/strike.h"
#include "engine/core/clock.h"
#include "mobs/spawning/mobs_manager.h"

namespace Gameplay {

using engine::Random::Range;

Turn Turn::Of(int night, int waves, int initial) {
  if (night < waves) return {std::max(night, 0), 0};
  initial = std::clamp(initial, 0, std::max(waves - 1, 0));
  const int repeated = std::max(waves - initial, 1);
  return {initial + (night - initial) % repeated, (night - initial) / repeated};
}

std::vector<Mob*> Enemies() {
  std::vector<Mob*> all;
  if (auto* mobs = MobsManager::get())
    for (const auto& mob : mobs->spawnedMobs())
      if (Combat::IsEnemy(mob->Owner())) all.push_back(mob);
  return all;
}

namespace {
/// Picks a kind of monster at random: with `countsAreWeights`, in proportion to `monsterCount`, and
/// otherwise with the same probability for each kind that has a count. Returns null if there is
/// none.
const MonsterConfig* PickMonsterToSpawn(const MonsterSpawnConfig& wave, bool countsAreWeights) {
  auto weight = [&](const MonsterConfig& kind) {
    return countsAreWeights ? kind.monsterCount : std::min(kind.monsterCount, 1);
  };
  int weightSum = 0;
  for (const MonsterConfig& kind : wave.monsterConfigs) weightSum += weight(kind);
  if (weightSum <= 0) return nullptr;
  int left = Range(0, weightSum);
  for (const MonsterConfig& kind : wave.monsterConfigs)
    if ((left -= weight(kind)) < 0) return &kind;
  return nullptr;
}
}  // namespace

void WaveSpawner::Start(const MonsterSpawnConfig& wave, bool countsAreWeights, int extra,
                        float seconds) {
  *this = {};
  packSize_ = std::max(wave.packSize, 1);
  if (!countsAreWeights)
    for (const MonsterConfig& kind : wave.monsterConfigs)
      waiting_.insert(waiting_.end(), kind.monsterCount, kind.monsterTemplate);
  for (int left = (countsAreWeights ? wave.monsterCount : 0) + extra; left > 0; --left)
    if (const MonsterConfig* kind = PickMonsterToSpawn(wave, countsAreWeights))
      waiting_.push_back(kind->monsterTemplate);
  interval_ = seconds / float(std::max(int(waiting_.size()) - 1, 1));
}

void WaveSpawner::Update(bool maySpawn, const FindPosition& findPosition) {
  // No monster appears in the first `FirstSpawnTime` seconds. If there is no place for a monster,
  // the next search follows after `SearchPause` seconds.
  constexpr float FirstSpawnTime = 1, SearchPause = 0.5f;
  nightTimer_ += engine::Clock::Delta();
  auto* mobs = MobsManager::get();
  if (!mobs || !maySpawn || waiting_.empty()) return;
  if (nightTimer_ < std::max({FirstSpawnTime, nextSearchTime_, NextPackTime()})) return;
  auto& kind = waiting_[Range(0, int(waiting_.size()))];
  const auto position = findPosition(*kind);
  isBlocked_ = !position;
  if (!position) {
    nextSearchTime_ = nightTimer_ + SearchPause;
    return;
  }
  mobs->Spawn({.kind = kind, .position = *position});
  std::swap(kind, waiting_.back());
  waiting_.pop_back();
  ++spawnIndex_;
}

void WaveSpawner::SkipWait() { nightTimer_ = std::max(nightTimer_, NextPackTime()); }

}  // namespace Gameplay
