// Days to build in, and nights in which monsters come: the rule of a game that has this service and
// a SurvivalGameplayState as its play screen.
//
//   <SurvivalManager initialWaves="1" monsterCountOffset="2" useMonsterCountsAsWeight="false">
//     <waveConfigs> <monsterConfigs monsterTemplate="mobs/Zombie/Zombie" monsterCount="3"/>
//     </waveConfigs> ...
//   </SurvivalManager>
#pragma once

#include <optional>

#include "combat/weapons/armed_player.h"
#include "combat/weapons/inventory.h"
#include "common/core/claims.h"
#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"
#include "options/global_settings.h"
#include "ports/survival.h"
#include "worlds/storage/world_record.h"

class SunController;

namespace Gameplay {

struct MonsterConfig {
  std::shared_ptr<engine::Template> monsterTemplate;
  int monsterCount = 1;  // or how often it is drawn, compared with the others of its wave
  DESCRIBE(MonsterConfig, void, monsterTemplate, monsterCount)
  REQUIRED(monsterTemplate)
};
struct MonsterSpawnConfig {
  std::vector<MonsterConfig> monsterConfigs;
  int monsterCount = 0;  // where those of the kinds are only weights
  int packSize = 1;      // so many come at a time
  DESCRIBE(MonsterSpawnConfig, void, monsterConfigs, monsterCount, packSize)
};

/// Which wave a night has, and how often the player has been through those that come again.
struct Turn {
  int wave = 0, loop = 0;
  /// The first `initial` of the waves are played once, the others in a ring.
  static Turn Of(int night, int waves, int initial);
};

class SurvivalManager : public Common::Managers::Manager,
                        public Common::Managers::IGameCallbacksListener,
                        public Survival {
 public:
  bool useMonsterCountsAsWeight = true;
  std::vector<MonsterSpawnConfig> waveConfigs;
  int initialWaves = 0;
  int monsterCountOffset = 0;          // more of them for each time that a wave comes again
  int maxSpawnedMonsters = 8;          // at a time
  float spawnAllowedNightTime = 0.5f;  // part of the night in which they come
  float spawnRadiusMin = 15, spawnRadiusMax = 25;
  /// Seconds without a blow after which the next ones come at once, and the last ones go home:
  /// neither who has shut himself in nor who has beaten them is kept waiting. 0: they never tire.
  float patience = 0;
  DESCRIBE(SurvivalManager, Manager, useMonsterCountsAsWeight, waveConfigs, initialWaves,
           monsterCountOffset, maxSpawnedMonsters, spawnAllowedNightTime, spawnRadiusMin,
           spawnRadiusMax, patience)
  REQUIRED(waveConfigs)

  bool nightActivated() override { return nightActivated_; }
  bool isTimeToFight() override { return SurvivalTimeOfDay() == GlobalSettings::TimeOfDay::NIGHT; }
  bool hasUseForItems() override { return true; }
  float survivedTime() override { return progress_->survivedTime; }
  /// That were survived to their end.
  int nights() const { return progress_->totalWaves; }
  /// How far the day or the night is, 0..1.
  float PhaseProgress() const;
  /// What the player is told when it begins.
  virtual std::string PhaseTitle() const;
  /// For the clock; {0} is its number.
  virtual std::string PhaseName() const;

  void OnPlayerDied() override;
  bool CanOwnMoreThanOne(int weaponId) override;
  void EquipWeaponWithId(int weaponId) override;

  // After a death
  /// The same night again from dusk on, where the player was then and with what he had.
  void BeginNightAnew();
  /// The first day; what was built stays.
  virtual void BeginAtDayOne();

  void DestroyEnemyMobs();

  void Init() override;
  void OnFrame() override;
  void OnGameSavedFrequent() override { progress_.Save(); }
  void OnMomentKept() override { progress_.Save(); }
  void OnGameplayStarted() override;
  void OnGameplayRestarted() override { Leave(); }

 protected:
  /// NIGHT while there are fights, MORNING else.
  virtual GlobalSettings::TimeOfDay SurvivalTimeOfDay() const;
  /// When the time to fight or to build that is on now began and ends, and from when on the next
  /// one is near. Parts of a day.
  struct Hours {
    float begin, nearEnd, end;
  };
  virtual Hours PhaseHours(const SunController& sun) const;
  /// That fights are near.
  virtual std::string Warning() const;
  virtual void StartNight();
  virtual void StartDay();
  /// For somebody who comes now. None if there is no good place at the moment.
  virtual std::optional<engine::vec3> GetSpawnPosition(const engine::Template& monster) const;

  /// Plans those who come from now on.
  void StartSpawning();
  /// Lets them come, one after the other. Called in each frame.
  void UpdateSpawning();
  /// All of this night have come, and none of them is left.
  virtual bool IsWaveBeaten() const;
  /// Once in a night. What is left of it passes quickly.
  virtual void OnWaveBeaten();
  bool nightActivated_ = false;

 private:
  struct Progress {
    int totalWaves = 0;
    float survivedTime = 0;
    float timeOfDay = -1;  // below 0: the world is new
    // When the last night began
    engine::vec3 dusk{0};  // where the player was
    ArmedPlayer::Condition condition;
    std::vector<Inventory::Item> items;
    DESCRIBE(Progress, void, totalWaves, survivedTime, timeOfDay, dusk, condition, items)
  };

  void Leave();
  void SetClock(SunController& sun);
  void CountTime(float now);
  void WarnOfNight(const SunController& sun);
  void HurryAfterVictory(SunController& sun);
  bool CanMoreCome() const;
  /// Notes when somebody was hurt.
  void WatchFight();
  /// They wait in vain: nobody came or was hurt for long.
  bool IsTired() const;
  void Explain() const;
  void Announce() const;
  void SetPlayerDown(engine::vec3 place);

  WorldRecord<Progress> progress_{"nights.progress"};
  bool clockIsSet_ = false;                               // to that of the world
  bool isWarned_ = false;                                 // that this night is coming
  bool triedAgain_ = false;                               // in this night
  bool isBeaten_ = false;                                 // the wave of this night
  float nightTimer_ = 0, interval_ = 0, triesAgain_ = 0;  // seconds
  int spawned_ = 0, packSize_ = 1;
  bool findWay_ = true;                 // those who come, to where the player is
  float hitPoints_ = 0, lastBlow_ = 0;  // of all who fight; of the night's timer
  std::vector<std::shared_ptr<engine::Template>> due_;
  Common::Claim quiet_;  // nobody visits the player at night
};

}  // namespace Gameplay
