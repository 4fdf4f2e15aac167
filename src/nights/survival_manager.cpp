#include "nights/survival_manager.h"

#include "combat/survival/survival_rank_manager.h"
#include "common/scene/camera_handle.h"
#include "economy/ad_for_respawn_state.h"
#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "framework/audio/music_manager.h"
#include "framework/config/translations_manager.h"
#include "guides/tutorial_states.h"
#include "mobs/monsters/scent.h"
#include "mobs/spawning/mobs_manager.h"
#include "nights/game_over_state.h"
#include "nights/hunger.h"
#include "nights/survival_gameplay_state.h"
#include "nights/survival_mission_popups.h"
#include "player/player.h"
#include "ports/savers.h"
#include "screens/play/visits.h"
#include "screens/popups/toast_manager.h"
#include "sky/sun_controller.h"
#include "voxel/core/standing.h"

namespace Gameplay {

using Common::Managers::GameCallbacksManager, Common::Managers::StateMachineManager;
using Common::Managers::SurvivalRankManager, Common::Managers::TranslationsManager;
using engine::vec3, engine::Random::Range;
using TimeOfDay = GlobalSettings::TimeOfDay;

REGISTER_COMPONENT(SurvivalManager)

namespace {
StateMachineManager& Screens() { return Common::Managers::Manager::Get<StateMachineManager>(); }

void Tell(const std::string& words) {
  constexpr float Seconds = 3;
  Common::Managers::Manager::Get<ToastManager>().ShowToast(words, Seconds);
}

/// The part of a day from one hour to another.
float PartFrom(float begin, float end) { return end - begin + (end < begin ? 1.0f : 0.0f); }

/// From dusk to dawn the music is another one.
void ChangeMusic(bool fight) {
  if (Common::Managers::Manager::Contains<Audio::MusicManager>())
    Common::Managers::Manager::Get<Audio::MusicManager>().Insist(fight ? "fight" : "");
}

std::vector<Mob*> Enemies() {
  std::vector<Mob*> all;
  if (auto* mobs = MobsManager::get())
    for (const auto& mob : mobs->spawnedMobs())
      if (Combat::IsEnemy(mob->Owner())) all.push_back(mob);
  return all;
}

}  // namespace

Turn Turn::Of(int night, int waves, int initial) {
  if (night < waves) return {std::max(night, 0), 0};
  initial = std::clamp(initial, 0, std::max(waves - 1, 0));
  const int ring = std::max(waves - initial, 1);
  return {initial + (night - initial) % ring, (night - initial) / ring};
}

void SurvivalManager::Init() { Get<GameCallbacksManager>().RegisterListener(*this); }

TimeOfDay SurvivalManager::SurvivalTimeOfDay() const {
  return SunController::IsNightNow() ? TimeOfDay::NIGHT : TimeOfDay::MORNING;
}

SurvivalManager::Hours SurvivalManager::PhaseHours(const SunController& sun) const {
  if (sun.IsNight())
    return {std::nextafter(sun.nightStartTime, 1.0f), sun.dayComingTime, sun.dayStartTime};
  return {sun.dayStartTime, sun.nightComingTime, sun.nightStartTime};
}

float SurvivalManager::PhaseProgress() const {
  const SunController* sun = SunController::Current();
  if (!sun) return 0;
  const auto [begin, nearEnd, end] = PhaseHours(*sun);
  return engine::Clamp01(PartFrom(begin, sun->currentTimeOfDay()) / PartFrom(begin, end));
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

// The clock belongs to the world

void SurvivalManager::OnGameplayStarted() {
  Leave();
  quiet_ = Common::Claim(States::Visits::unwelcome);  // until the hour is known
}

void SurvivalManager::Leave() {
  nightActivated_ = clockIsSet_ = isBeaten_ = false;
  quiet_.Release();
  ChangeMusic(false);
}

void SurvivalManager::SetClock(SunController& sun) {
  clockIsSet_ = true;
  triedAgain_ = false;
  const float time = progress_->timeOfDay;
  sun.SetCurrentTimeOfDay(time < 0 ? sun.gameStartTimeOfDay : time);
  isWarned_ = false;
  quiet_.Release();
  if (SurvivalTimeOfDay() == TimeOfDay::NIGHT) BeginNightAnew();
}

void SurvivalManager::CountTime(float now) {
  constexpr float Jump = 0.01f;  // somebody has set the clock
  const float passed = now - std::exchange(progress_->timeOfDay, now);
  if (passed > 0 && passed < Jump) progress_->survivedTime += passed;
}

void SurvivalManager::OnFrame() {
  SunController* sun = SunController::Current();
  if (!sun) return;
  if (!States::SurvivalGameplayState::IsSeen()) {
    if (isBeaten_) sun->timeMultiplier = 1;  // whoever fishes misses no day
    return;
  }
  if (!clockIsSet_) SetClock(*sun);
  CountTime(sun->currentTimeOfDay());
  const bool isNight = SurvivalTimeOfDay() == TimeOfDay::NIGHT;
  if (isNight != nightActivated_) isNight ? StartNight() : StartDay();
  if (nightActivated_ && patience > 0) WatchFight();
  HurryAfterVictory(*sun);
  if (nightActivated_) return UpdateSpawning();
  Explain();
  WarnOfNight(*sun);
}

void SurvivalManager::HurryAfterVictory(SunController& sun) {
  constexpr float Hurries = 20;
  const bool gaveUp = nightActivated_ && !(CanMoreCome() && findWay_) && IsTired();
  const bool isBeaten = gaveUp || (nightActivated_ && IsWaveBeaten()), wasBeaten = isBeaten_;
  isBeaten_ = isBeaten;
  if (isBeaten || wasBeaten) sun.timeMultiplier = isBeaten ? Hurries : 1;
  if (!isBeaten || wasBeaten) return;
  if (IsWaveBeaten()) return OnWaveBeaten();
  Tell(TranslationsManager::GetText("nights.tired", "They are tired of waiting. Morning comes."));
}

bool SurvivalManager::CanMoreCome() const {
  return !due_.empty() && std::ssize(Enemies()) < maxSpawnedMonsters;
}

void SurvivalManager::WatchFight() {
  float hitPoints = 0;
  auto count = [&](const engine::Object& one) {
    if (const auto* health = one.Get<Health>()) hitPoints += health->hp();
  };
  if (const Player* player = Player::get()) count(player->Owner());
  if (const engine::Object* vehicle = Combat::PlayersVehicle()) count(*vehicle);
  for (const Mob* mob : Enemies()) count(mob->Owner());
  if (std::exchange(hitPoints_, hitPoints) != hitPoints) lastBlow_ = nightTimer_;
}

bool SurvivalManager::IsTired() const { return patience > 0 && nightTimer_ - lastBlow_ > patience; }

void SurvivalManager::OnWaveBeaten() {
  Tell(TranslationsManager::GetText("nights.victory", "That was the last one! Morning comes."));
}

void SurvivalManager::WarnOfNight(const SunController& sun) {
  const auto [begin, nearEnd, end] = PhaseHours(sun);
  const bool isNear = PartFrom(begin, sun.currentTimeOfDay()) >= PartFrom(begin, nearEnd);
  if (!isNear || std::exchange(isWarned_, true)) return;
  ChangeMusic(true);
  quiet_ = Common::Claim(States::Visits::unwelcome);
  Tell(Warning());
}

std::string SurvivalManager::Warning() const {
  return SunController::IsNightNow()
             ? TranslationsManager::GetText("nights.dawn", "Morning is coming")
             : TranslationsManager::GetText("nights.coming", "Night is coming");
}

void SurvivalManager::Announce() const {
  if (auto* missions = Owner().Get<SurvivalMissionPopups>()) return missions->DayPhaseChanged();
  Tell(PhaseTitle());
}

/// To who plays this for the first time.
void SurvivalManager::Explain() const {
  constexpr auto Explained = "nights.explained";
  constexpr float AfterDays = 0.003f;  // two seconds
  if (progress_->survivedTime < AfterDays || engine::Store::GetInt(Explained)) return;
  engine::Store::Set(Explained, 1);
  Screens().PushState<States::TutorialState>();
}

void SurvivalManager::StartNight() {
  nightActivated_ = true;
  ChangeMusic(true);
  quiet_ = Common::Claim(States::Visits::unwelcome);
  if (const Player* player = Player::get()) progress_->dusk = player->Feet();
  if (auto* player = ArmedPlayer::get()) {
    progress_->condition = player->condition();
    if (const auto* bag = player->Owner().Get<Inventory>()) progress_->items = bag->items();
    player->EquipDefaultWeapon();
  }
  progress_.Save();
  StartSpawning();
  Announce();
}

void SurvivalManager::StartDay() {
  const Player* player = Player::get();
  if (auto* armed = ArmedPlayer::get(); armed && player && !player->IsInVehicle()) armed->Disarm();
  nightActivated_ = isWarned_ = triedAgain_ = false;
  quiet_.Release();
  ChangeMusic(false);
  DestroyEnemyMobs();
  ++progress_->totalWaves;
  progress_.Save();
  engine::Guarded([] { Common::Managers::BlocksSaver::get().SaveWorld(); },
                  "The world was not saved");
  Get<GameCallbacksManager>().FrequentSave();
  Get<GameCallbacksManager>().InFrequentSave();
  Announce();
}

// Who comes

void SurvivalManager::StartSpawning() {
  nightTimer_ = triesAgain_ = lastBlow_ = 0;
  spawned_ = 0;
  findWay_ = true;
  due_.clear();
  if (waveConfigs.empty()) return;
  const Turn turn = Turn::Of(progress_->totalWaves, int(waveConfigs.size()), initialWaves);
  const auto& [kinds, size, pack] = waveConfigs[turn.wave];
  packSize_ = std::max(pack, 1);
  int sum = 0;
  for (const MonsterConfig& kind : kinds) {
    if (!useMonsterCountsAsWeight) due_.insert(due_.end(), kind.monsterCount, kind.monsterTemplate);
    sum += useMonsterCountsAsWeight ? kind.monsterCount : std::min(kind.monsterCount, 1);
  }
  const int drawn = (useMonsterCountsAsWeight ? size : 0) + monsterCountOffset * turn.loop;
  for (int i = 0; i < drawn && sum > 0; ++i) {
    int left = Range(0, sum);
    for (const MonsterConfig& kind : kinds) {
      left -= useMonsterCountsAsWeight ? kind.monsterCount : std::min(kind.monsterCount, 1);
      if (left >= 0) continue;
      due_.push_back(kind.monsterTemplate);
      break;
    }
  }
  constexpr float PartOfDay = 0.33f;
  const SunController* sun = SunController::Current();
  const float night = sun ? PartOfDay * sun->secondsInFullDay : 0;
  interval_ = spawnAllowedNightTime * night / float(std::max<int>(int(due_.size()) - 1, 1));
}

void SurvivalManager::UpdateSpawning() {
  constexpr float Pause = 0.5f;  // before another place is looked for
  nightTimer_ += engine::Clock::Delta();
  auto* mobs = MobsManager::get();
  if (!mobs || !Player::get() || !CanMoreCome()) return;
  const float packComes = interval_ * float(spawned_ - spawned_ % packSize_);
  if (findWay_ && IsTired()) nightTimer_ = lastBlow_ = std::max(nightTimer_, packComes);
  if (nightTimer_ < std::max({1.0f, triesAgain_, packComes})) return;
  auto& kind = due_[Range(0, int(due_.size()))];
  const auto place = GetSpawnPosition(*kind);
  findWay_ = place.has_value();
  if (!place) {
    triesAgain_ = nightTimer_ + Pause;
    return;
  }
  mobs->Spawn({.kind = kind, .place = *place});
  std::swap(kind, due_.back());
  due_.pop_back();
  ++spawned_;
}

bool SurvivalManager::IsWaveBeaten() const { return due_.empty() && Enemies().empty(); }

/// On natural ground under the sky, behind the player's back or behind something, and with a way to
/// him.
std::optional<vec3> SurvivalManager::GetSpawnPosition(const engine::Template& monster) const {
  constexpr int Tries = 25;
  Dunmarl::Standing::Body room{.width = 1.2f, .height = 2};
  if (const auto* box = monster.Get<engine::BoxCollider>())
    room.width = std::max(room.width, std::max(box->size.x, box->size.z));
  const Player* player = Player::get();
  for (int i = 0; player && i < Tries; ++i) {
    const auto ground =
        Combat::DrawUnseenPlace(player->Feet(), spawnRadiusMin, spawnRadiusMax, room);
    if (ground && Scent::Follow(*ground)) return ground;
  }
  return std::nullopt;
}

void SurvivalManager::DestroyEnemyMobs() {
  for (Mob* mob : Enemies()) mob->Vanish();
}

// A death

void SurvivalManager::OnPlayerDied() {
  if (Contains<SurvivalRankManager>()) Get<SurvivalRankManager>().PlayerDie();
  if (!nightActivated_ || triedAgain_) return Screens().PushState<States::GameOverState>();
  auto offer = std::make_shared<States::AdForRespawnStartParameter>();
  offer->onRefuse = [] { Screens().SetState<States::GameOverState>(); };
  offer->onAccept = [this] {
    triedAgain_ = true;
    SetPlayerDown(vec3(0));
    const Player* player = Player::get();
    constexpr float Far = 8, Speed = 9;
    for (Mob* mob : Enemies())  // who stands around him gives way
      if (const vec3 way = player ? mob->groundPosition() - player->Feet() : vec3(Far);
          glm::length(way) < Far)
        mob->Push(Speed * engine::Normalized(way) + 4.0f * engine::Up);
    Screens().PopState();
  };
  Screens().PushState<States::AdForRespawnState>(offer);
}

void SurvivalManager::SetPlayerDown(vec3 place) {
  Player* player = Player::get();
  if (!player) return;
  if (auto* health = player->Owner().Get<Health>()) health->SetHp(health->maxHp);
  if (auto* hunger = player->Owner().Get<Hunger>()) hunger->WakeUp();
  if (place != vec3(0)) player->SetDown(place);
}

void SurvivalManager::BeginNightAnew() {
  DestroyEnemyMobs();
  if (!isTimeToFight()) return SetPlayerDown(vec3(0));  // nothing is lived once more
  SetPlayerDown(progress_->dusk);
  if (auto* player = ArmedPlayer::get()) {
    player->PutOnAgain(progress_->condition);
    if (auto* bag = player->Owner().Get<Inventory>()) bag->FillUpTo(progress_->items);
  }
  triedAgain_ = false;
  nightActivated_ = false;  // it starts with the next frame of play
  if (SunController* sun = SunController::Current()) {
    const float dusk = PhaseHours(*sun).begin;
    const float since = sun->currentTimeOfDay() - dusk;  // is lived once more
    progress_->survivedTime = std::max(0.0f, progress_->survivedTime - since - (since < 0 ? 1 : 0));
    sun->SetCurrentTimeOfDay(dusk);
    progress_->timeOfDay = dusk;
  }
  progress_.Save();
}

void SurvivalManager::BeginAtDayOne() {
  DestroyEnemyMobs();
  SetPlayerDown(progress_->dusk);
  if (auto* player = ArmedPlayer::get()) {
    player->Disarm();
    if (auto* hunger = player->Owner().Get<Hunger>()) hunger->Feed(int(Hunger::maxFeed));
  }
  progress_.Save({});
  Leave();
}

// What he has

bool SurvivalManager::CanOwnMoreThanOne(int weaponId) {
  const auto* player = ArmedPlayer::get();
  const Weapon* weapon = player ? player->GetWeapon(weaponId) : nullptr;
  return !weapon || weapon->canOwnMoreThanOne;
}
void SurvivalManager::EquipWeaponWithId(int weaponId) {
  if (auto* player = ArmedPlayer::get()) player->EquipWeaponWithId(weaponId);
}

}  // namespace Gameplay
