/*
 * Drives the cycle of build and fight phases from the clock. In each visible frame, OnFrame
 * compares the time of day with nightActivated_ and calls StartNight or StartDay when they differ,
 * so a night is retried or cut short by changing the clock or its speed. StartNight takes a
 * checkpoint and starts the wave; StartDay removes the remaining enemies, counts the wave and
 * saves. After a load or a reset, EnterWorld has to restore the clock before anything asks it for
 * the phase.
 */
#include "nights/survival_manager.h"

#include "combat/survival/survival_rank_manager.h"
#include "common/core/fill_in.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/audio/music_manager.h"
#include "framework/config/translations_manager.h"
#include "guides/generic_tutorial.h"
#include "guides/tutorial_states.h"
#include "mobs/mob.h"
#include "mobs/monsters/scent.h"
#include "nights/hunger.h"
#include "nights/survival_gameplay_state.h"
#include "nights/survival_mission_popups.h"
#include "player/player.h"
#include "ports/savers.h"
#include "screens/play/visits.h"
#include "screens/popups/toast_manager.h"
#include "sky/sun_controller.h"

namespace Gameplay {

using Common::Managers::GameCallbacksManager, Common::Managers::StateMachineManager;
using Common::Managers::SurvivalRankManager, Common::Managers::TranslationsManager;
using Common::Utils::FillIn;
using engine::vec3;
using TimeOfDay = GlobalSettings::TimeOfDay;

REGISTER_COMPONENT(SurvivalManager)

namespace {
/// Returns the time from `begin` to the next `end`, as a fraction of a day. Both are times of day.
float TimeBetween(float begin, float end) { return end - begin + (end < begin ? 1.0f : 0.0f); }

bool IsDriving() {
  const Player* player = Player::get();
  return player && player->IsInVehicle();
}

void PlayFightMusic(bool plays) {
  if (Common::Managers::Manager::Contains<Audio::MusicManager>())
    Common::Managers::Manager::Get<Audio::MusicManager>().Insist(plays ? "fight" : "");
}
}  // namespace

void SurvivalManager::Tell(const std::string& text) {
  constexpr float Seconds = 3;
  Get<ToastManager>().ShowToast(text, Seconds);
}

void SurvivalManager::Init() { Get<GameCallbacksManager>().RegisterListener(*this); }

TimeOfDay SurvivalManager::SurvivalTimeOfDay() const {
  return SunController::IsNightNow() ? TimeOfDay::NIGHT : TimeOfDay::MORNING;
}

SurvivalManager::Hours SurvivalManager::PhaseHours(const SunController& sun) const {
  // The night begins at the next float above nightStartTime, because that time itself is the end
  // of the day below. RestartNight rewinds the clock to this value and so lands just past the
  // boundary.
  if (sun.IsNight())
    return {std::nextafter(sun.nightStartTime, 1.0f), sun.dayComingTime, sun.dayStartTime};
  return {sun.dayStartTime, sun.nightComingTime, sun.nightStartTime};
}

float SurvivalManager::PhaseProgress() const {
  const SunController* sun = SunController::Current();
  if (!sun) return 0;
  const auto [begin, nearEnd, end] = PhaseHours(*sun);
  // Both spans may cross midnight. For a night from 0.75 to 0.25, the time 0.95 gives 0.2 / 0.5 =
  // 0.4.
  return engine::Clamp01(TimeBetween(begin, sun->currentTimeOfDay()) / TimeBetween(begin, end));
}

std::string SurvivalManager::NextFight() {
  constexpr float Minute = 60;
  const SunController* sun = SunController::Current();
  if (!sun) return "";
  const float seconds =
      TimeBetween(sun->currentTimeOfDay(), PhaseHours(*sun).end) * sun->secondsInFullDay;
  // Seconds are rounded up, so 89.2 reads as 90 seconds. From 90 seconds on, the minutes are
  // rounded to the nearest, so 100 seconds read as 2 minutes, and "1 minutes" can't appear.
  return seconds < 1.5f * Minute
             ? FillIn(TranslationsManager::GetText("nights.wait.seconds",
                                                   "The fight begins in {0} {second|seconds}."),
                      int(std::ceil(seconds)))
             : FillIn(TranslationsManager::GetText("nights.wait.minutes",
                                                   "The fight begins in {0} minutes."),
                      engine::RoundToInt(seconds / Minute));
}

std::string SurvivalManager::PhaseName() const {
  return nightActivated_ ? TranslationsManager::GetText("nights.night", "Night {0}")
                         : TranslationsManager::GetText("nights.day", "Day {0}");
}

std::string SurvivalManager::PhaseTitle() const {
  const bool isDark = SunController::IsNightNow();
  return nightActivated_
             ? TranslationsManager::GetText(
                   "army.popup.fight.title",
                   isDark ? "The night has come. Time to fight!" : "It's daylight. Time to fight!")
             : TranslationsManager::GetText(
                   "army.popup.explore.title",
                   isDark ? "The night has come. Time to build!" : "It's daylight. Time to build!");
}

// Day and night

void SurvivalManager::OnGameplayStarted() {
  // This has to come before the claim, as it releases noPopups_.
  ResetPhase();
  // No popups may open before EnterWorld has found out whether it is night.
  noPopups_ = Common::Claim(States::Visits::unwelcome);
}

void SurvivalManager::ResetPhase() {
  nightActivated_ = hasEnteredWorld_ = isFastForwarding_ = false;
  noPopups_.Release();
  PlayFightMusic(false);
}

// Runs in the first visible frame after a reset. The clock is restored first, since isTimeToFight
// depends on it. A world that is entered during a fight begins that night again from dusk;
// StartNight then claims the popups anew in the same frame.
void SurvivalManager::EnterWorld(SunController& sun) {
  hasEnteredWorld_ = true;
  hasWarnedOfNight_ = false;
  noPopups_.Release();
  SurvivalProgress::RestoreClock(sun);
  if (isTimeToFight()) RestartNight();
}

void SurvivalManager::OnFrame() {
  SunController* sun = SunController::Current();
  if (!sun) return;
  if (!States::SurvivalGameplayState::IsSeen()) {
    // The rest of a night passes quickly once its fight is over, but not while another screen hides
    // the game.
    if (isFastForwarding_) sun->timeMultiplier = 1;
    // isFastForwarding_ stays set, so the next visible frame restores the speed without announcing
    // the end of the fight again.
    return;
  }
  if (!hasEnteredWorld_) EnterWorld(*sun);
  SurvivalProgress::CountTime(*sun);
  const bool isNight = isTimeToFight();
  // StartNight and StartDay must update nightActivated_, also when overridden, or the phase would
  // start again in every frame.
  if (isNight != nightActivated_) {
    death_.RenewOffer();
    isNight ? StartNight() : StartDay();
  }
  if (nightActivated_ && patience > 0) fight_.Update();
  FastForwardIfOver(*sun);
  if (nightActivated_) return UpdateSpawning();
  ShowTutorialOnce();
  WarnOfNight(*sun);
}

void SurvivalManager::FastForwardIfOver(SunController& sun) {
  // Once the fight is over, the time of day runs this many times as fast until the night ends.
  constexpr float FastForward = 20;
  // If the wave is not beaten, lost patience ends the night only when nothing more can come: no
  // monsters are left to spawn, the cap is reached, or the spawner is blocked. Otherwise
  // UpdateSpawning brings the next group.
  const bool moreWillCome = CanSpawnAnotherMonster() && !spawner_.IsBlocked();
  const bool isOver = nightActivated_ && (IsWaveBeaten() || (IsPatienceOver() && !moreWillCome));
  const bool wasOver = std::exchange(isFastForwarding_, isOver);
  // The multiplier is written while the fight is over and once more, as 1, when that ceases to
  // hold, such as in the frame in which StartDay ran. In other frames it is left alone.
  if (isOver || wasOver) sun.timeMultiplier = isOver ? FastForward : 1;
  if (!isOver || wasOver) return;
  if (IsWaveBeaten()) return OnWaveBeaten();
  Tell(TranslationsManager::GetText("nights.tired", "They are tired of waiting. Morning comes."));
}

void SurvivalManager::OnWaveBeaten() {
  Tell(TranslationsManager::GetText("nights.victory", "That was the last one! Morning comes."));
}

void SurvivalManager::WarnOfNight(const SunController& sun) {
  const auto [begin, nearEnd, end] = PhaseHours(sun);
  // Both spans are measured from the phase's begin, so the comparison also holds across midnight.
  // With a day that begins at 0.25 and nears its end at 0.7, the warning is due at 0.72, as 0.47
  // >= 0.45.
  const bool isNear = TimeBetween(begin, sun.currentTimeOfDay()) >= TimeBetween(begin, nearEnd);
  // The flag is set only once the end is near, because || skips the exchange before that. It then
  // blocks the warning until StartDay or EnterWorld clears it.
  if (!isNear || std::exchange(hasWarnedOfNight_, true)) return;
  PlayFightMusic(true);
  noPopups_ = Common::Claim(States::Visits::unwelcome);
  // A guide would cover the warning.
  for (auto* guide : engine::FindAll<GenericTutorial>()) guide->EndTutorial();
  Tell(Warning() + "\n" + NextFight());
}

std::string SurvivalManager::Warning() const {
  return SunController::IsNightNow()
             ? TranslationsManager::GetText("nights.dawn", "Morning is coming")
             : TranslationsManager::GetText("nights.coming", "Night is coming");
}

void SurvivalManager::AnnouncePhase() const {
  if (auto* missions = Owner().Get<SurvivalMissionPopups>()) return missions->DayPhaseChanged();
  Tell(PhaseTitle());
}

void SurvivalManager::ShowTutorialOnce() const {
  constexpr auto Explained = "nights.explained";
  // The tutorial opens after this part of a day in the game, which is about two seconds.
  constexpr float AfterDays = 0.003f;
  // The flag is stored before the screen opens, since OnFrame calls this in each visible frame of
  // the build phase.
  if (SurvivalProgress::SurvivedTime() < AfterDays || engine::Store::GetInt(Explained)) return;
  engine::Store::Set(Explained, 1);
  Get<StateMachineManager>().PushState<States::TutorialState>();
}

void SurvivalManager::StartNight() {
  nightActivated_ = true;
  // A night that is entered by loading a world had no warning, so the music and the claim are set
  // here too.
  PlayFightMusic(true);
  noPopups_ = Common::Claim(States::Visits::unwelcome);
  // A retried night takes the checkpoint again, from the position and equipment that RestartNight
  // has just restored.
  checkpoint_.Take();
  if (auto* player = ArmedPlayer::get()) player->EquipDefaultWeapon();
  StartSpawning();
  AnnouncePhase();
  if (!IsDriving())
    Tell(TranslationsManager::GetText("nights.armed", "You can build again after the fight."));
}

void SurvivalManager::StartDay() {
  if (auto* armed = ArmedPlayer::get(); armed && !IsDriving()) armed->Disarm();
  nightActivated_ = hasWarnedOfNight_ = false;
  noPopups_.Release();
  PlayFightMusic(false);
  DismissEnemies();
  // This comes before the saves, so that any progress they write already counts this night as
  // survived.
  SurvivalProgress::AdvanceWave(int(waveConfigs.size()), initialWaves);
  engine::Guarded([] { Common::Managers::BlocksSaver::get().SaveWorld(); },
                  "The world was not saved");
  Get<GameCallbacksManager>().FrequentSave();
  Get<GameCallbacksManager>().InFrequentSave();
  engine::Input::ViewChanged();  // the button that shot digs from now on
  AnnouncePhase();
}

// The wave

void SurvivalManager::StartSpawning() {
  constexpr float NightFraction = 0.33f;  // the length of a night as a fraction of a day
  fight_.Restart();
  if (waveConfigs.empty()) return;
  const auto [wave, loop] = SurvivalProgress::NextTurn();
  const SunController* sun = SunController::Current();
  const float nightDuration = sun ? NightFraction * sun->secondsInFullDay : 0;
  // The clamp keeps the index valid: with 5 waves, an index of 7 plays the last one, 4. With a day
  // of 600 seconds and spawnAllowedNightTime at 0.5, the wave gets 0.5 * 198 = 99 seconds. A loop
  // of 2 with an offset of 2 passes 4 additional monsters.
  spawner_.Start(waveConfigs[std::clamp(wave, 0, int(waveConfigs.size()) - 1)],
                 useMonsterCountsAsWeight, monsterCountOffset * loop,
                 spawnAllowedNightTime * nightDuration);
}

bool SurvivalManager::CanSpawnAnotherMonster() const {
  // A reached cap only pauses the wave. The monsters still to come count in IsWaveBeaten, so
  // killing those that are alive doesn't end the night early.
  return spawner_.HasMonstersLeft() &&
         (!stopSpawningIfTooManyMonsters || std::ssize(Enemies()) < maxSpawnedMonsters);
}

void SurvivalManager::UpdateSpawning() {
  const bool maySpawn = Player::get() && CanSpawnAnotherMonster();
  if (maySpawn && !spawner_.IsBlocked() && IsPatienceOver()) {
    spawner_.SkipWait();
    // Gives the new group a full span of patience. Otherwise the quiet time would still be too
    // long in the next frame, and that wait would be skipped too.
    fight_.Restart();
  }
  spawner_.Update(maySpawn, [this](const auto& monster) { return GetSpawnPosition(monster); });
}

bool SurvivalManager::IsWaveBeaten() const {
  return !spawner_.HasMonstersLeft() && Enemies().empty();
}

/// The position is on natural ground under the open sky and out of the player's sight. It has a
/// path to him, unless the last search found none: then he is deep in the ground or high on a
/// tower, and the monsters come as near as they can.
std::optional<vec3> SurvivalManager::GetSpawnPosition(const engine::Template& monster) const {
  constexpr int Tries = 25;
  Dunmarl::Standing::Body room{.width = 1.2f, .height = 2};
  // A wide monster needs more room: a box of 2 by 3 units raises the width from 1.2 to 3. The
  // height stays at 2.
  if (const auto* box = monster.Get<engine::BoxCollider>())
    room.width = std::max(room.width, std::max(box->size.x, box->size.z));
  const Player* player = Player::get();
  const bool needsPath = !spawner_.IsBlocked();
  for (int i = 0; player && i < Tries; ++i) {
    // A factor of 0.25 allows 0.75 * 180 = 135 degrees to either side of the player's view; a
    // factor of 1 allows none.
    const float yawOffset =
        (1 - spawnForwardOfPlayerFactor) * engine::Random::Range(-180.0f, 180.0f);
    const auto ground =
        Combat::FindUnseenPosition(player->Feet(), player->Owner().Angles().y + yawOffset,
                                   engine::Random::Range(spawnRadiusMin, spawnRadiusMax), room);
    if (ground && (!needsPath || Scent::Follow(*ground))) return ground;
  }
  return std::nullopt;
}

void SurvivalManager::DestroyEnemyMobs() {
  for (Mob* mob : Enemies()) mob->Vanish();
}

// The player's death

PlayerDeath::Message SurvivalManager::KilledMessage() const {
  return {"gameover.died.monsters", "Monsters killed you"};
}

void SurvivalManager::OnPlayerDied() {
  if (Contains<SurvivalRankManager>()) Get<SurvivalRankManager>().PlayerDie();
  auto show = [this](const PlayerDeath::Message& message) {
    death_.Show(message, nightActivated_, [this] { OnGotUp(); });
  };
  // Needs a player with a Health component. The cause selects only the message; whether he may get
  // up depends on the phase and on PlayerDeath.
  switch (Player::get()->Owner().Get<Health>()->lastCause()) {
    case DamageCause::Attack:
      return show(KilledMessage());
    case DamageCause::Hunger:
      return show({"gameover.died.hunger", "You died of hunger"});
    case DamageCause::Crash:
      return show({"gameover.died.crash", "You died in a crash"});
    case DamageCause::Sinking:
      return show({"gameover.died.sinking", "You sank with your ship"});
  }
}

void SurvivalManager::OnItemUsedUp(int craftableId) {
  // By day there is nothing to note, as the next StartNight takes a fresh checkpoint.
  if (nightActivated_) checkpoint_.OnItemUsedUp(craftableId);
}

void SurvivalManager::RestartNight() {
  DestroyEnemyMobs();
  PlayerDeath::Revive();
  if (!isTimeToFight()) return;
  checkpoint_.RestorePosition();
  checkpoint_.RestoreEquipment();
  // The rewound clock still lies in the fight phase, so OnFrame finds a night that isn't active
  // and calls StartNight. The same wave comes again, because only StartDay advances it.
  nightActivated_ = false;  // OnFrame starts the night again
  if (SunController* sun = SunController::Current())
    SurvivalProgress::RewindClock(*sun, PhaseHours(*sun).begin);
}

void SurvivalManager::RestartAtDayOne() {
  DestroyEnemyMobs();
  PlayerDeath::Revive();
  checkpoint_.RestorePosition();
  if (auto* player = ArmedPlayer::get()) {
    player->Disarm();
    if (auto* hunger = player->Owner().Get<Hunger>()) hunger->Restart();
    if (auto* inventory = player->Owner().Get<Inventory>()) inventory->Restart();
  }
  // The position has to be restored before this, as it comes from the checkpoint.
  checkpoint_.Clear();
  SurvivalProgress::Reset();
  // Makes the next visible frame call EnterWorld, which sets the clock from the progress that was
  // just reset.
  ResetPhase();
}

// The player's weapons

bool SurvivalManager::CanOwnMoreThanOne(int weaponId) {
  const auto* player = ArmedPlayer::get();
  const Weapon* weapon = player ? player->GetWeapon(weaponId) : nullptr;
  // Without an armed player, or for an id that he has no weapon for, there is no limit.
  return !weapon || weapon->canOwnMoreThanOne;
}
void SurvivalManager::EquipWeaponWithId(int weaponId) {
  if (auto* player = ArmedPlayer::get()) player->EquipWeaponWithId(weaponId);
}

}  // namespace Gameplay
