#include "mobs/spawning/mobs_manager.h"

#include <bit>
#include <cmath>

#include "common/core/conversions.h"
#include "engine/core/clock.h"
#include "mobs/human_mob.h"
#include "mobs/mob_navigator.h"
#include "mobs/pets/pettable.h"
#include "player/player.h"
#include "sky/sun_controller.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Dunmarl::Chunk;
using Dunmarl::Engine;
using Dunmarl::Index;
using engine::vec3;
namespace Standing = Dunmarl::Standing;

REGISTER_COMPONENT(MobsManager)

namespace {
engine::Ref<MobsManager> present;

/// The same number for the same place, 0..1.
float NumberOf(vec3 place) {
  auto bits = [](float v) { return v == 0 ? 0 : std::bit_cast<std::int32_t>(v); };
  const auto y = static_cast<std::int32_t>(static_cast<std::uint32_t>(bits(place.y)) << 2);
  const std::int32_t mixed = bits(place.x) ^ y ^ (bits(place.z) >> 2);
  return Common::Utils::DeterministicRNG(mixed % 10000).NextFloat();
}

/// Right above the ground, or below the surface of water. None if the chunk isn't open above there,
/// as below the ground and in a wood.
std::optional<Index> PlaceForGroup(const Chunk& chunk, int x, int z) {
  using enum Standing::Matter;
  for (int y = chunk.SideLength - 1; y >= 0; --y) {
    const Index cell = chunk.InWorld(x, y, z);
    auto below = [&](int cells) { return Standing::At((cell - Index(0, cells, 0)).ToVector3()); };
    if (below(0) != Air) return std::nullopt;
    if (below(1) == Ground) return cell;
    if (below(1) == Water && below(2) == Water) return cell - Index(0, 1, 0);
  }
  return std::nullopt;
}

Standing::Body BodyOf(const engine::Template& kind) {
  const auto* box = kind.Get<engine::BoxCollider>();
  if (!box) return {};
  return {.width = std::min(box->size.x, box->size.z), .height = box->center.y + box->size.y / 2};
}
}  // namespace

MobsManager* MobsManager::get() { return present; }

void MobsManager::OnCreated() {
  present = this;
  using Dunmarl::ChunkManager;
  ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) { ChunkSpawned(chunk); });
  ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) { ChunkDespawned(chunk); });
  inhabitants_ = Inhabitant::All();
  const auto wanted = WildAnimals::get().OfThisWorld();
  if (!wanted.empty()) startingFlock = wanted[0].name;
}

void MobsManager::OnStart() {
  StartRoutine(FindPastureNearStart());
  StartRoutine(FillLonelyLand());
  StartRoutine(KeepApart());
}

// Deciding who lives where

std::optional<Inhabitant> MobsManager::StartingFlock() const {
  const auto kind = MobsContainer::GetMobByName(startingFlock);
  if (!kind) return std::nullopt;
  const auto listed = std::ranges::find(inhabitants_, kind, &Inhabitant::kind);
  return listed != inhabitants_.end() ? *listed : Inhabitant(kind);
}

/// By the weights of all that live there. Who doesn't come at that time of day leaves his place on
/// land to the most harmless one.
std::optional<Inhabitant> MobsManager::Pick(RNG& rng, bool inWater) const {
  auto livesThere = [&](const Inhabitant& one) {
    const auto& config = *one.kind->Get<MobSpawnConfig>();
    return inWater ? config.canSpawnInWater() : config.canSpawnOnGround();
  };
  float sum = 0;
  for (const auto& one : inhabitants_)
    if (livesThere(one)) sum += one.habits.weight;
  float target = rng.NextFloat() * sum;
  using Time = MobSpawnConfig::SpawnTime;
  for (const auto& one : inhabitants_) {
    const auto& config = *one.kind->Get<MobSpawnConfig>();
    if (!livesThere(one) || (target -= one.habits.weight) >= 0) continue;
    const bool isAwake = inWater || config.spawnTime == Time::BOTH ||
                         (config.spawnTime == Time::NIGHT) == SunController::IsNightNow();
    return isAwake ? one : StartingFlock();
  }
  return std::nullopt;
}

void MobsManager::RegisterSpawnerOn(Chunk& chunk, Index cell) {
  if (alreadyRegisteredChunks_.contains(chunk.ChunkIndex)) return;
  const vec3 place = cell.ToVector3();
  auto at = [&](int height) { return Standing::At(place + engine::Up * float(height)); };
  const std::uint16_t below = Engine::PositionToVoxelInfo(place - engine::Up).GetVoxel();
  if (below == Engine::usefulIDs.roadBlockID || below == Engine::usefulIDs.roadLineBlockID)
    return;  // for cars

  RNG rng(cell.x + cell.z);
  if (rng.NextFloat() > spawnProbability) return;
  bool inWater = false;
  for (int height : {1, -1, -3, -5}) inWater |= at(height) == Standing::Matter::Water;
  const auto one = Pick(rng, inWater);
  if (!one) return;
  const int count = rng.Next(one->habits.spawn_count_from, one->habits.spawn_count_to + 1);
  alreadyRegisteredChunks_.insert(chunk.ChunkIndex);
  PlanGroup(rng, cell, {.kind = one->kind, .yRotation = one->Yaw(), .isOptional = true}, count, 1);
}

void MobsManager::RegisterCustomMobSpawner(Chunk& chunk, Index cell,
                                           const MobsContainer::Kind& kind, int countFrom,
                                           int countTo, std::optional<float> yRotation) {
  if (!kind || !alreadyRegisteredChunks_.insert(chunk.ChunkIndex).second) return;
  RNG rng(cell.x + cell.z);
  const int count = rng.Next(countFrom, countTo + 1);
  PlanGroup(rng, cell, {.kind = kind, .yRotation = yRotation}, count, count == 1 ? 0 : 1);
}

void MobsManager::PlanGroup(RNG& rng, Index cell, const PlannedSpawn& like, int count,
                            float radius) {
  constexpr float SizeOfYoung = 0.62f;
  const auto* config = like.kind->Get<MobSpawnConfig>();
  for (int number = 0; number < count; ++number, radius += RADIUS_CHANGE_PER_SPAWN) {
    const float x = rng.NextFloat(), z = rng.NextFloat();
    PlannedSpawn planned = like;
    planned.origin = {cell, number};
    planned.place = cell.ToVector3() + radius * engine::Normalized(vec3(2 * x - 1, 0, 2 * z - 1));
    planned.randomNumber = NumberOf(planned.place);
    const bool isYoung = number > 0 && config && planned.randomNumber < config->young;
    if (isYoung) planned.size = SizeOfYoung;
    PlanSpawn(std::move(planned));
  }
}

void MobsManager::PlanSpawn(PlannedSpawn planned) {
  planned.spawnTime = engine::Clock::Time() + 1;
  // Who is expected somewhere comes before all others.
  const auto place = planned.isOptional ? plannedSpawns_.end() : plannedSpawns_.begin();
  plannedSpawns_.insert(place, std::move(planned));
}

// Bringing them

void MobsManager::OnFrame() {
  constexpr double Interval = 0.1;  // from one wild one to the next
  const double now = engine::Clock::Time();
  if (now < nextSpawnTime_) return;
  nextSpawnTime_ = now + Interval;
  const auto done = std::ranges::find_if(plannedSpawns_, [&](const PlannedSpawn& planned) {
    return now >= planned.spawnTime && TrySpawn(planned);
  });
  if (done != plannedSpawns_.end()) plannedSpawns_.erase(done);
}

int MobsManager::CountWildOnes() {
  return int(std::ranges::count_if(spawnedMobs(), [](const auto& mob) { return !mob->IsTamed(); }));
}

bool MobsManager::TrySpawn(const PlannedSpawn& planned) {
  if (auto one = wildOnes_.find(*planned.origin); one != wildOnes_.end() && one->second)
    return true;  // it lives, somewhere near
  const Player* player = Player::get();
  if (!player || glm::distance(player->Feet(), planned.place) < NEVER_NEARER ||
      CountWildOnes() >= (planned.isOptional ? ENOUGH_WILD_ONES : MOST_WILD_ONES))
    return false;

  Standing::Body body = BodyOf(*planned.kind);
  const auto* config = planned.kind->Get<MobSpawnConfig>();
  std::optional<vec3> feet;
  if (config && config->mobType() == MobSpawnConfig::MobType::SWIMMING) {
    body.element = Standing::Element::Water;
    feet = Standing::Nearest(planned.place, body);
  } else if (Standing::At(planned.place) == Standing::Matter::Water) {
    body.element = Standing::Element::Air;
    feet = Standing::Nearest(planned.place, body);
  } else if (!planned.isOptional) {  // at home there, perhaps in a house
    feet = Standing::Nearest(planned.place - engine::Up * 0.5f, body);
  } else if (auto ground = Standing::GroundBelow(planned.place + engine::Up * 8.0f, 24)) {
    feet = Standing::Nearest(*ground, body);
    if (feet && Standing::At(*feet - engine::Up * 0.1f) != Standing::Matter::Ground) return true;
  }
  if (!feet || glm::distance(player->Feet(), *feet) < NEVER_NEARER) return true;

  PlannedSpawn found = planned;
  found.place = *feet;
  Mob* mob = Spawn(found);
  if (!mob) return true;
  mob->home = planned.origin->first.ToVector3();
  wildOnes_[*planned.origin] = *mob;
  return true;
}

Mob* MobsManager::Spawn(const PlannedSpawn& planned) {
  engine::Object& creature = engine::Instantiate(*planned.kind, &Owner());
  creature.SetPosition(planned.place);
  creature.SetAngles({0, planned.yRotation.value_or(float(engine::Random::Range(0, 360))), 0});
  auto* mob = creature.Get<Mob>();
  if (!mob) return nullptr;
  float size = planned.size;
  if (auto* human = dynamic_cast<HumanMob*>(mob)) {
    human->Init(planned.randomNumber);
  } else {
    size *= scaleEveryMobBy;
    if (auto* animal = dynamic_cast<AnimalMob*>(mob))
      for (float* value : {&animal->wanderDistanceFrom, &animal->wanderDistanceTo,
                           &animal->wanderSpeed, &animal->runSpeed})
        *value *= scaleEveryMobBy;
  }
  constexpr float HeadOfYoung = 1.25f;
  if (engine::Object* head = mob->lookConfig.headTransform; head && planned.size < 1)
    head->SetLocalScale(vec3(HeadOfYoung));
  if (auto* pet = creature.Get<Pettable>()) pet->TryBePatient();
  spawnedMobs_.push_back(*mob);
  CreatureMarks::get().HandleMobIndicator(*mob);
  mob->GrowTo(size);
  return mob;
}

/// Of two that stand in each other one steps aside.
engine::Routine MobsManager::KeepApart() {
  constexpr float Interval = 0.5f, Aside = 2.2f;
  for (;; co_await engine::Seconds(Interval))
    for (const auto& mob : spawnedMobs())
      for (const auto& other : spawnedMobs_) {
        if (mob == other) break;
        const vec3 between = mob->groundPosition() - other->groundPosition();
        const float room = (mob->Width() + other->Width()) / 2;
        auto* navigator = mob->navigator();
        if (glm::length(between) > room || mob->IsTamed() || !navigator || !navigator->Enabled() ||
            navigator->moving())
          continue;
        const vec3 way = engine::Normalized(vec3(between.x + 0.01f, 0, between.z));
        navigator->SetDestination(mob->groundPosition() + Aside * way);
        break;
      }
}

// The land comes and goes

void MobsManager::ChunkSpawned(const Chunk& chunk) {
  const Index index = chunk.ChunkIndex;
  constexpr int Tries = 6;
  RNG draws(index.GetHashCode());
  const float luck = draws.NextFloat();
  std::optional<std::pair<float, Index>> best;
  for (int i = 0; i < Tries; ++i) {
    const int x = draws.Next(0, chunk.SideLength - 1), z = draws.Next(0, chunk.SideLength - 1);
    const auto place = PlaceForGroup(chunk, x, z);
    if (!place) continue;
    const bool isLake = Standing::At(place->ToVector3()) == Standing::Matter::Water;
    if (!best || isLake) best = {isLake ? luck - 1 : luck, *place};
    if (isLake) break;
  }
  if (best) sparePlaces_[{best->first, index}] = best->second;
  if (!pasture_ || Engine::PositionToChunkIndex(pasture_->ToVector3()) != chunk.ChunkIndex) return;
  RNG rng(pasture_->x + pasture_->z);
  if (const auto flock = StartingFlock())
    PlanGroup(rng, *pasture_, {.kind = flock->kind, .yRotation = flock->Yaw()}, startingFlockCount,
              1);
}

void MobsManager::ChunkDespawned(const Chunk& chunk) {
  std::erase_if(wildOnes_, [](const auto& one) { return !one.second; });
  const Index gone = chunk.ChunkIndex;
  alreadyRegisteredChunks_.erase(gone);
  std::erase_if(sparePlaces_, [&](const auto& place) { return place.first.second == gone; });
  std::erase_if(plannedSpawns_, [&](const PlannedSpawn& planned) {
    return Engine::PositionToChunkIndex(planned.origin->first.ToVector3()) == gone;
  });
  for (const auto& mob : spawnedMobs())
    if (mob->LeavesWithItsLand() && Engine::PositionToChunkIndex(mob->Owner().Position()) == gone)
      mob->Despawn();
}

/// Some landscapes offer few places, others many. Where too few live, chunks without a group get
/// theirs, always the same ones first.
engine::Routine MobsManager::FillLonelyLand() {
  constexpr float Interval = 0.5f;
  for (;; co_await engine::Seconds(Interval)) {
    const auto* chunks = Engine::ChunkManagerInstance.Get();
    if (sparePlaces_.empty() || !chunks || chunks->SpawningChunks()) continue;
    const auto [of, cell] = *sparePlaces_.begin();
    const bool isLake = of.first < 0;  // who looks into one hopes for fish
    if (CountWildOnes() + std::ssize(plannedSpawns_) >=
        (isLake ? ENOUGH_WILD_ONES : FEWEST_WILD_ONES))
      continue;
    sparePlaces_.erase(sparePlaces_.begin());
    if (Chunk* chunk = Dunmarl::ChunkManager::GetChunkComponent(of.second))
      RegisterSpawnerOn(*chunk, cell);
  }
}

/// The nearest meadow that is far enough from where the player begins.
engine::Routine MobsManager::FindPastureNearStart() {
  constexpr float Nearest = 16, Farthest = 40, Above = 16;
  constexpr int Directions = 16;
  auto isLoading = [] {
    const auto* chunks = Engine::ChunkManagerInstance.Get();
    return !Dunmarl::ChunkManager::Initialized || !chunks || chunks->SpawningChunks();
  };
  do co_await engine::Seconds(0.5);
  while (isLoading());
  const auto kind = MobsContainer::GetMobByName(startingFlock);
  if (!kind || !Engine::EngineInstance) co_return;
  const vec3 start = Engine::EngineInstance->startPlayerPosition;
  const Standing::Body room{.width = 4, .height = 2};
  for (float far = Nearest; far < Farthest; far += 4)
    for (int i = 0; i < Directions; ++i) {
      const vec3 way = engine::FromEuler({0, 360.0f * float(i) / Directions, 0}) * engine::Forward;
      const auto ground = Standing::GroundBelow(start + far * way + engine::Up * Above);
      if (!ground || !Standing::Fits(*ground, room)) continue;
      pasture_ = Index(int(std::round(ground->x)), int(std::round(ground->y + 0.5f)),
                       int(std::round(ground->z)));
      const Chunk* chunk = Engine::PositionToChunk(pasture_->ToVector3());
      if (chunk && chunk->Spawned) ChunkSpawned(*chunk);
      co_return;
    }
}

const std::vector<engine::Ref<Mob>>& MobsManager::spawnedMobs() {
  std::erase(spawnedMobs_, nullptr);
  return spawnedMobs_;
}

void MobsManager::Adopt(Mob& mob) {
  if (std::ranges::find(spawnedMobs_, &mob, &engine::Ref<Mob>::Get) == spawnedMobs_.end())
    spawnedMobs_.push_back(mob);
}
