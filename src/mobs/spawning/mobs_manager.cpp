/*
 * Fills the world with mobs in two stages: groups are planned first, and OnFrame later turns the
 * plans into living mobs. ChunkSpawned stores a spare cell for a chunk, and SpawnExtraGroups
 * passes such cells to RegisterSpawnerOn while mobs are scarce. Spawner cells and the starting
 * flock both go through PlanGroup and PlanSpawn into plannedSpawns_, which TrySpawn works off. A
 * plan's origin, made of a cell and a number in the group, is also its key in wildMobs_, so a mob
 * that is still alive isn't spawned a second time when its chunk returns.
 */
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

/// Returns a random number, 0..1, that is always the same for the same position.
float RandomNumberAt(vec3 position) {
  // Zero and minus zero are equal but have different bits. Both become 0 here, so that equal
  // positions give equal numbers.
  auto bits = [](float v) { return v == 0 ? 0 : std::bit_cast<std::int32_t>(v); };
  const auto y = static_cast<std::int32_t>(static_cast<std::uint32_t>(bits(position.y)) << 2);
  const std::int32_t mixed = bits(position.x) ^ y ^ (bits(position.z) >> 2);
  return Common::Utils::DeterministicRNG(mixed % 10000).NextFloat();
}

/// Returns the cell right above the ground, or below the surface of water, in that column of the
/// chunk. Returns none if something is above it, as underground or below trees.
std::optional<Index> CellForGroup(const Chunk& chunk, int x, int z) {
  using enum Standing::Matter;
  // The scan passes down through air from the top of this chunk. Water that is one cell deep gives
  // none: no test matches above it, and the next step starts in water, which isn't air. In deeper
  // water, the result is the topmost water cell.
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
  // The height reaches from the object's origin to the top of the box: a centre at 0.5 and a size
  // of 1 give 0.5 + 0.5 = 1.
  return {.width = std::min(box->size.x, box->size.z), .height = box->center.y + box->size.y / 2};
}
}  // namespace

// This is null until a manager has been created, so callers must check it.
MobsManager* MobsManager::get() { return present; }

void MobsManager::OnCreated() {
  present = this;
  using Dunmarl::ChunkManager;
  ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) { ChunkSpawned(chunk); });
  ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) { ChunkDespawned(chunk); });
  inhabitants_ = Inhabitant::All();
  const auto wanted = WildAnimals::get().OfThisWorld();
  // The first animal of the world's own list takes precedence over the flock that was set before.
  if (!wanted.empty()) startingFlock = wanted[0].name;
}

void MobsManager::OnStart() {
  StartRoutine(FindPastureNearStart());
  StartRoutine(SpawnExtraGroups());
  StartRoutine(SeparateOverlappingMobs());
}

// Choosing kinds and positions

std::optional<Inhabitant> MobsManager::StartingFlock() const {
  const auto kind = MobsContainer::GetMobByName(startingFlock);
  if (!kind) return std::nullopt;
  const auto listed = std::ranges::find(inhabitants_, kind, &Inhabitant::kind);
  // A flock that isn't in the spawn table is still allowed, with the habits from its own template.
  return listed != inhabitants_.end() ? *listed : Inhabitant(kind);
}

/// Picks a kind at random, by the weights of those that live on land or in water. If the picked
/// kind sleeps at this time of day, the starting flock's kind takes its place.
std::optional<Inhabitant> MobsManager::Pick(RNG& rng, bool inWater) const {
  auto livesThere = [&](const Inhabitant& inhabitant) {
    const auto& config = *inhabitant.kind->Get<MobSpawnConfig>();
    return inWater ? config.canSpawnInWater() : config.canSpawnOnGround();
  };
  float sum = 0;
  for (const auto& inhabitant : inhabitants_)
    if (livesThere(inhabitant)) sum += inhabitant.habits.weight;
  // For example, weights 3 and 5 add up to 8, and a random 0.5 gives the target 4. The first kind
  // leaves 4 - 3 = 1, the second 1 - 5 = -4, so the second is picked. Kinds that don't live there
  // must be skipped in both loops, or the sum wouldn't match.
  float target = rng.NextFloat() * sum;
  using Time = MobSpawnConfig::SpawnTime;
  for (const auto& inhabitant : inhabitants_) {
    const auto& config = *inhabitant.kind->Get<MobSpawnConfig>();
    if (!livesThere(inhabitant) || (target -= inhabitant.habits.weight) >= 0) continue;
    const bool isAwake = inWater || config.spawnTime == Time::BOTH ||
                         (config.spawnTime == Time::NIGHT) == SunController::IsNightNow();
    return isAwake ? inhabitant : StartingFlock();
  }
  return std::nullopt;
}

void MobsManager::RegisterSpawnerOn(Chunk& chunk, Index cell) {
  if (alreadyRegisteredChunks_.contains(chunk.ChunkIndex)) return;
  const vec3 position = cell.ToVector3();
  auto at = [&](int height) { return Standing::At(position + engine::Up * float(height)); };
  const std::uint16_t below = Engine::PositionToVoxelInfo(position - engine::Up).GetVoxel();
  if (below == Engine::usefulIDs.roadBlockID || below == Engine::usefulIDs.roadLineBlockID)
    return;  // no animals on streets

  // The seed depends only on the cell, so a chunk that comes back draws the same numbers for it
  // again.
  RNG rng(cell.x + cell.z);
  if (rng.NextFloat() > spawnProbability) return;
  bool inWater = false;
  for (int height : {1, -1, -3, -5}) inWater |= at(height) == Standing::Matter::Water;
  const auto picked = Pick(rng, inWater);
  if (!picked) return;
  const int count = rng.Next(picked->habits.spawn_count_from, picked->habits.spawn_count_to + 1);
  // The chunk is marked only now, so that after a failed draw or an empty pick another of its
  // cells can still get a group.
  alreadyRegisteredChunks_.insert(chunk.ChunkIndex);
  PlanGroup(rng, cell, {.kind = picked->kind, .yRotation = picked->Yaw(), .isOptional = true},
            count, 1);
}

void MobsManager::RegisterCustomMobSpawner(Chunk& chunk, Index cell,
                                           const MobsContainer::Kind& kind, int countFrom,
                                           int countTo, std::optional<float> yRotation) {
  // The insertion both tests and marks the chunk. The kind is checked first, because a null kind
  // must not use up the chunk's only group.
  if (!kind || !alreadyRegisteredChunks_.insert(chunk.ChunkIndex).second) return;
  RNG rng(cell.x + cell.z);
  const int count = rng.Next(countFrom, countTo + 1);
  // A single mob gets the radius 0 and so stands exactly on its cell, while a group starts on a
  // circle around it.
  PlanGroup(rng, cell, {.kind = kind, .yRotation = yRotation}, count, count == 1 ? 0 : 1);
}

void MobsManager::PlanGroup(RNG& rng, Index cell, const PlannedSpawn& like, int count,
                            float radius) {
  constexpr float SizeOfYoung = 0.62f;
  const auto* config = like.kind->Get<MobSpawnConfig>();
  for (int number = 0; number < count; ++number, radius += RADIUS_CHANGE_PER_SPAWN) {
    // The two draws are separate initializers, which fixes their order. As arguments of one
    // function call they could be swapped, and the positions would depend on the compiler.
    const float x = rng.NextFloat(), z = rng.NextFloat();
    PlannedSpawn planned = like;
    // The number keeps the members of a group apart in wildMobs_, since they all share the same
    // cell.
    planned.origin = {cell, number};
    planned.position =
        cell.ToVector3() + radius * engine::Normalized(vec3(2 * x - 1, 0, 2 * z - 1));
    planned.randomNumber = RandomNumberAt(planned.position);
    const bool isYoung = number > 0 && config && planned.randomNumber < config->young;
    if (isYoung) planned.size = SizeOfYoung;
    PlanSpawn(std::move(planned));
  }
}

void MobsManager::PlanSpawn(PlannedSpawn planned) {
  planned.spawnTime = engine::Clock::Time() + 1;
  // Mobs that must spawn at a certain position come before the optional ones.
  const auto slot = planned.isOptional ? plannedSpawns_.end() : plannedSpawns_.begin();
  plannedSpawns_.insert(slot, std::move(planned));
}

// Spawning

void MobsManager::OnFrame() {
  constexpr double Interval = 0.1;  // seconds from one spawn to the next
  const double now = engine::Clock::Time();
  if (now < nextSpawnTime_) return;
  nextSpawnTime_ = now + Interval;
  // The search itself does the spawning: it tries the plans that are due, in order, and stops at
  // the first one that TrySpawn reports as done. At most one plan is erased per interval, and the
  // others wait. TrySpawn must not change plannedSpawns_, or the iterators here would become
  // invalid.
  const auto done = std::ranges::find_if(plannedSpawns_, [&](const PlannedSpawn& planned) {
    return now >= planned.spawnTime && TrySpawn(planned);
  });
  if (done != plannedSpawns_.end()) plannedSpawns_.erase(done);
}

int MobsManager::CountWildMobs() {
  return int(std::ranges::count_if(spawnedMobs(), [](const auto& mob) { return !mob->IsTamed(); }));
}

// Returns true when the plan is finished, whether a mob has spawned or the place has proved
// unsuitable, and false when it should be tried again later.
bool MobsManager::TrySpawn(const PlannedSpawn& planned) {
  if (auto known = wildMobs_.find(*planned.origin); known != wildMobs_.end() && known->second)
    return true;  // the mob that spawned there earlier is still alive
  const Player* player = Player::get();
  // These obstacles can pass, as the player walks on or other mobs disappear, so the plan is kept.
  // Optional plans have a limit of their own.
  if (!player || glm::distance(player->Feet(), planned.position) < MIN_PLAYER_DISTANCE ||
      CountWildMobs() >= (planned.isOptional ? ENOUGH_WILD_MOBS : MAX_WILD_MOBS))
    return false;

  Standing::Body body = BodyOf(*planned.kind);
  const auto* config = planned.kind->Get<MobSpawnConfig>();
  std::optional<vec3> feet;
  if (config && config->mobType() == MobSpawnConfig::MobType::SWIMMING) {
    body.element = Standing::Element::Water;
    feet = Standing::Nearest(planned.position, body);
  } else if (Standing::At(planned.position) == Standing::Matter::Water) {
    body.element = Standing::Element::Air;
    feet = Standing::Nearest(planned.position, body);
  } else if (!planned.isOptional) {  // this mob must spawn exactly there, even in a house
    // The cell's position is half a unit above its floor, so the search for a place starts at the
    // floor.
    feet = Standing::Nearest(planned.position - engine::Up * 0.5f, body);
  } else if (auto ground = Standing::GroundBelow(planned.position + engine::Up * 8.0f, 24)) {
    feet = Standing::Nearest(*ground, body);
    if (feet && Standing::At(*feet - engine::Up * 0.1f) != Standing::Matter::Ground) return true;
  }
  // The feet can be far from the planned position, so the distance to the player is tested again.
  // Here the plan is dropped, unlike above, where it waits.
  if (!feet || glm::distance(player->Feet(), *feet) < MIN_PLAYER_DISTANCE) return true;

  PlannedSpawn found = planned;
  found.position = *feet;
  Mob* mob = Spawn(found);
  if (!mob) return true;
  // The whole group shares the cell as its home, not the place where each mob spawned.
  mob->home = planned.origin->first.ToVector3();
  wildMobs_[*planned.origin] = *mob;
  return true;
}

Mob* MobsManager::Spawn(const PlannedSpawn& planned) {
  engine::Object& creature = engine::Instantiate(*planned.kind, &Owner());
  creature.SetPosition(planned.position);
  creature.SetAngles({0, planned.yRotation.value_or(float(engine::Random::Range(0, 360))), 0});
  auto* mob = creature.Get<Mob>();
  if (!mob) return nullptr;
  float size = planned.size;
  if (auto* human = dynamic_cast<HumanMob*>(mob)) {
    human->Init(planned.randomNumber);
  } else {
    // Humans keep their planned size; other mobs are scaled, and animals also get distances and
    // speeds to match.
    size *= scaleEveryMobBy;
    if (auto* animal = dynamic_cast<AnimalMob*>(mob))
      for (float* value : {&animal->wanderDistanceFrom, &animal->wanderDistanceTo,
                           &animal->wanderSpeed, &animal->runSpeed})
        *value *= scaleEveryMobBy;
  }
  constexpr float HeadOfYoung = 1.25f;
  // This tests the planned size, not the scaled one, so that a small scaleEveryMobBy doesn't give
  // adults the head of a young mob.
  if (engine::Object* head = mob->lookConfig.headTransform; head && planned.size < 1)
    head->SetLocalScale(vec3(HeadOfYoung));
  if (auto* pet = creature.Get<Pettable>()) pet->TryBePatient();
  spawnedMobs_.push_back(*mob);
  CreatureMarks::get().HandleMobIndicator(*mob);
  mob->GrowTo(size);
  return mob;
}

/// Sends one of two standing mobs aside where they overlap.
engine::Routine MobsManager::SeparateOverlappingMobs() {
  // Every Interval seconds, mobs that overlap are separated: one of them walks StepDistance units
  // aside.
  constexpr float Interval = 0.5f, StepDistance = 2.2f;
  // The inner loop reads spawnedMobs_ directly, because another call of spawnedMobs() could erase
  // elements and invalidate the outer loop's iterators. The wait comes only between full passes.
  for (;; co_await engine::Seconds(Interval))
    for (const auto& mob : spawnedMobs())
      for (const auto& other : spawnedMobs_) {
        // Each mob is compared only with those before it in the list, so each pair is looked at
        // once, and the later mob is the one that walks.
        if (mob == other) break;
        const vec3 between = mob->groundPosition() - other->groundPosition();
        const float spacing = (mob->Width() + other->Width()) / 2;
        auto* navigator = mob->navigator();
        if (glm::length(between) > spacing || mob->IsTamed() || !navigator ||
            !navigator->Enabled() || navigator->moving())
          continue;
        // Two mobs at exactly the same spot have no direction between them. The added 0.01 then
        // sends the mob along the x axis.
        const vec3 direction = engine::Normalized(vec3(between.x + 0.01f, 0, between.z));
        navigator->SetDestination(mob->groundPosition() + StepDistance * direction);
        break;
      }
}

// Chunks

void MobsManager::ChunkSpawned(const Chunk& chunk) {
  const Index index = chunk.ChunkIndex;
  constexpr int Tries = 6;
  RNG random(index.GetHashCode());
  const float priority = random.NextFloat();
  std::optional<std::pair<float, Index>> best;
  for (int i = 0; i < Tries; ++i) {
    const int x = random.Next(0, chunk.SideLength - 1), z = random.Next(0, chunk.SideLength - 1);
    const auto cell = CellForGroup(chunk, x, z);
    if (!cell) continue;
    const bool isLake = Standing::At(cell->ToVector3()) == Standing::Matter::Water;
    // The first land cell is kept, but a lake replaces it and ends the search. Subtracting 1 makes
    // a lake's priority negative, for example -0.7 instead of 0.3, so lakes come first in
    // spareCells_, and SpawnExtraGroups recognises them by the sign.
    if (!best || isLake) best = {isLake ? priority - 1 : priority, *cell};
    if (isLake) break;
  }
  if (best) spareCells_[{best->first, index}] = best->second;
  // From here on, only the pasture's chunk matters. Its flock is planned each time the chunk
  // spawns, from the same seed and with the same origins, so TrySpawn skips the members that still
  // live.
  if (!pasture_ || Engine::PositionToChunkIndex(pasture_->ToVector3()) != chunk.ChunkIndex) return;
  RNG rng(pasture_->x + pasture_->z);
  if (const auto flock = StartingFlock())
    PlanGroup(rng, *pasture_, {.kind = flock->kind, .yRotation = flock->Yaw()}, startingFlockCount,
              1);
  const auto mount = std::ranges::find(inhabitants_, startingMount,
                                       [](const Inhabitant& one) { return one.habits.name; });
  if (mount == inhabitants_.end()) return;
  // A group of its own needs a cell of its own.
  const Index beside = *pasture_ + Index(1, 0, 0);
  PlanGroup(rng, beside, {.kind = mount->kind, .yRotation = mount->Yaw()}, startingMountCount, 4);
}

void MobsManager::ChunkDespawned(const Chunk& chunk) {
  // Only entries of vanished mobs go. A living mob, such as one that has left the chunk, must keep
  // its entry, or its origin would spawn a second one.
  std::erase_if(wildMobs_, [](const auto& entry) { return !entry.second; });
  const Index gone = chunk.ChunkIndex;
  alreadyRegisteredChunks_.erase(gone);
  std::erase_if(spareCells_, [&](const auto& entry) { return entry.first.second == gone; });
  // The origin's cell decides, not the position, because members of a group can stand across the
  // chunk's border.
  std::erase_if(plannedSpawns_, [&](const PlannedSpawn& planned) {
    return Engine::PositionToChunkIndex(planned.origin->first.ToVector3()) == gone;
  });
  for (const auto& mob : spawnedMobs())
    if (mob->DespawnsWithItsChunk() &&
        Engine::PositionToChunkIndex(mob->Owner().Position()) == gone)
      mob->Despawn();
}

/// Adds groups to chunks without one while there are too few wild mobs, because some landscapes
/// have hardly any spawner cells. The order of the chunks is always the same.
engine::Routine MobsManager::SpawnExtraGroups() {
  constexpr float Interval = 0.5f;
  for (;; co_await engine::Seconds(Interval)) {
    const auto* chunks = Engine::ChunkManagerInstance.Get();
    if (spareCells_.empty() || !chunks || chunks->SpawningChunks()) continue;
    // The key and the cell are copied, because the entry is erased before they are used.
    const auto [key, cell] = *spareCells_.begin();
    const bool isLake = key.first < 0;  // lakes get fish even where there are enough mobs on land
    // Waiting plans count as mobs, or new groups would be added every half second until the first
    // ones had spawned.
    if (CountWildMobs() + std::ssize(plannedSpawns_) >= (isLake ? ENOUGH_WILD_MOBS : MIN_WILD_MOBS))
      continue;
    // A cell gets one try, even if no group comes of it; otherwise it would stay in front and
    // block the rest.
    spareCells_.erase(spareCells_.begin());
    if (Chunk* chunk = Dunmarl::ChunkManager::GetChunkComponent(key.second))
      RegisterSpawnerOn(*chunk, cell);
  }
}

/// Finds the nearest meadow that isn't too close to the start position, for the starting flock.
engine::Routine MobsManager::FindPastureNearStart() {
  // The meadow is between MinDistance and MaxDistance units from the start position. The search for
  // the ground begins SearchFrom units above that position's height.
  constexpr float MinDistance = 16, MaxDistance = 40, SearchFrom = 16;
  // The directions are 360 / 16 = 22.5 degrees apart. The circles have the radii 16, 20 and so on
  // up to 36, and the first place with enough room wins.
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
  for (float distance = MinDistance; distance < MaxDistance; distance += 4)
    for (int i = 0; i < Directions; ++i) {
      const vec3 direction =
          engine::FromEuler({0, 360.0f * float(i) / Directions, 0}) * engine::Forward;
      const auto ground =
          Standing::GroundBelow(start + distance * direction + engine::Up * SearchFrom);
      if (!ground || !Standing::Fits(*ground, room)) continue;
      // The cell lies above the ground: a ground height of 10.5 gives round(11) = 11.
      pasture_ = Index(int(std::round(ground->x)), int(std::round(ground->y + 0.5f)),
                       int(std::round(ground->z)));
      const Chunk* chunk = Engine::PositionToChunk(pasture_->ToVector3());
      // If the chunk spawned before the pasture was known, its event has passed without planning
      // the flock, so the handler is called again. Otherwise the event will still come.
      if (chunk && chunk->Spawned) ChunkSpawned(*chunk);
      co_return;
    }
}

const std::vector<engine::Ref<Mob>>& MobsManager::spawnedMobs() {
  // Mobs that no longer exist leave null references behind. They are removed here, so callers can
  // use each element without a check, but must not call this again while they loop over the
  // result.
  std::erase(spawnedMobs_, nullptr);
  return spawnedMobs_;
}

void MobsManager::Adopt(Mob& mob) {
  // A second entry for the same mob would count it twice towards the limits.
  if (std::ranges::find(spawnedMobs_, &mob, &engine::Ref<Mob>::Get) == spawnedMobs_.end())
    spawnedMobs_.push_back(mob);
}
