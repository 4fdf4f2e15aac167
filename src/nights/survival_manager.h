// The rules of the survival mode: the player builds by day and fights a wave of monsters by night.
// An edition needs this service, and a SurvivalGameplayState as its play screen.
//
//   <SurvivalManager initialWaves="1" monsterCountOffset="2" useMonsterCountsAsWeight="false">
//     <waveConfigs> <monsterConfigs monsterTemplate="mobs/Zombie/Zombie" monsterCount="3"/>
//     </waveConfigs> ...
//   </SurvivalManager>
//
// Here "night" means the fight phase, and "day" the build phase. Subclasses may move the fight
// phase into daylight.
#pragma once

#include <optional>

#include "common/core/claims.h"
#include "framework/managers/game_callbacks.h"
#include "nights/dusk_checkpoint.h"
#include "nights/fight_watch.h"
#include "nights/player_death.h"
#include "nights/survival_progress.h"
#include "nights/wave_spawner.h"
#include "options/global_settings.h"
#include "ports/survival.h"

namespace Gameplay {

class SurvivalManager : public Common::Managers::Manager,
                        public Common::Managers::IGameCallbacksListener,
                        public Survival {
 public:
  /// True draws a wave's kinds at random, with each MonsterConfig::monsterCount as the weight.
  bool useMonsterCountsAsWeight = true;
  std::vector<MonsterSpawnConfig> waveConfigs;
  int initialWaves = 0;  // the number of leading waves that are played once; the others repeat
  int monsterCountOffset = 0;                  // monsters added to a wave each time it repeats
  bool stopSpawningIfTooManyMonsters = false;  // spawning waits while maxSpawnedMonsters are alive
  int maxSpawnedMonsters = 2;
  float spawnAllowedNightTime = 0.5f;  // about the fraction of the night over which a wave spawns
  /// The range of a spawn's distance from the player.
  float spawnRadiusMin = 15, spawnRadiusMax = 25;
  /// 0 spawns monsters all around the player, 1 only straight ahead of him.
  float spawnForwardOfPlayerFactor = 0.25f;
  /// After this many seconds of a night in which nobody was hurt, the next group of monsters spawns
  /// at once, or the night ends if no more can come. This keeps a player who hides from waiting. 0
  /// switches it off.
  float patience = 0;
  DESCRIBE(SurvivalManager, Manager, useMonsterCountsAsWeight, waveConfigs, initialWaves,
           monsterCountOffset, stopSpawningIfTooManyMonsters, maxSpawnedMonsters,
           spawnAllowedNightTime, spawnRadiusMin, spawnRadiusMax, spawnForwardOfPlayerFactor,
           patience)
  REQUIRED(waveConfigs)

  bool nightActivated() override { return nightActivated_; }
  bool isTimeToFight() override { return SurvivalTimeOfDay() == GlobalSettings::TimeOfDay::NIGHT; }
  std::string NextFight() override;
  bool hasUseForItems() override { return true; }
  float survivedTime() override { return SurvivalProgress::SurvivedTime(); }
  /// The number of nights that the player has survived.
  int nights() const { return SurvivalProgress::TotalWaves(); }
  /// The fraction of the current day or night that has passed, 0..1.
  float PhaseProgress() const;
  /// The translated headline that announces the current day or night.
  virtual std::string PhaseTitle() const;
  /// The translated label of the HUD's clock, such as "Night {0}"; {0} stands for the number.
  virtual std::string PhaseName() const;

  void OnPlayerDied() override;
  void OnItemUsedUp(int craftableId) override;
  bool CanOwnMoreThanOne(int weaponId) override;
  void EquipWeaponWithId(int weaponId) override;

  /// "Try again": restarts the night at dusk, with the position and equipment that the player had
  /// when it began. By day it only revives the player.
  void RestartNight();
  /// "Give up": goes back to day 1 with a new player's equipment. What was built stays.
  virtual void RestartAtDayOne();

  void DestroyEnemyMobs();

  void Init() override;
  void OnFrame() override;
  void OnGameplayStarted() override;
  void OnGameplayRestarted() override { ResetPhase(); }

 protected:
  /// NIGHT if the clock is in the fight phase, else MORNING.
  virtual GlobalSettings::TimeOfDay SurvivalTimeOfDay() const;
  /// The times of day (0..1) at which a day or night phase begins, nears its end, and ends. In the
  /// build phase, the player is warned of the fight from `nearEnd` on.
  struct Hours {
    float begin, nearEnd, end;
  };
  /// The times of day of the current day or night phase.
  virtual Hours PhaseHours(const SunController& sun) const;
  /// The translated warning that the fight is about to begin.
  virtual std::string Warning() const;
  /// What the player is told after being killed by an enemy.
  virtual PlayerDeath::Message KilledMessage() const;
  /// Called after the player died in a fight and got up on the spot.
  virtual void OnGotUp() {}
  virtual void StartNight();
  virtual void StartDay();
  /// Removes the enemies that are left when the night ends.
  virtual void DismissEnemies() { DestroyEnemyMobs(); }
  /// Finds a spawn position for the monster; none if there is no good one at the moment.
  virtual std::optional<engine::vec3> GetSpawnPosition(const engine::Template& monster) const;

  /// Starts the current wave from its beginning.
  void StartSpawning();
  /// Spawns the wave's monsters as they fall due. Call it in every frame.
  void UpdateSpawning();
  /// True once the whole wave has spawned and no enemy is left.
  virtual bool IsWaveBeaten() const;
  /// Announces the victory; called once when the wave is beaten. The rest of the night then passes
  /// quickly.
  virtual void OnWaveBeaten();
  /// Shows a translated text as a toast.
  static void Tell(const std::string& text);
  bool nightActivated_ = false;

 private:
  void ResetPhase();
  void EnterWorld(SunController& sun);
  void WarnOfNight(const SunController& sun);
  void FastForwardIfOver(SunController& sun);
  bool CanSpawnAnotherMonster() const;
  bool IsPatienceOver() const { return patience > 0 && fight_.quietSeconds() > patience; }
  void ShowTutorialOnce() const;
  void AnnouncePhase() const;

  WaveSpawner spawner_;
  FightWatch fight_;
  DuskCheckpoint checkpoint_;
  PlayerDeath death_;
  bool hasEnteredWorld_ = false;  // the sun has been set to the loaded world's time
  bool hasWarnedOfNight_ = false;
  bool isFastForwarding_ = false;
  Common::Claim noPopups_;  // keeps gifts and hints from opening during a fight
};

}  // namespace Gameplay
