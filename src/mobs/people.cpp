#include "mobs/people.h"

#include "engine/core/clock.h"
#include "mobs/horizontal.h"
#include "mobs/mob_navigator.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "sky/sun_controller.h"
#include "voxel/behaviours/voxel_door_open_close.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "voxel/terrain/city_manager.h"
#include "worlds/storage/chunk_records.h"
#include "worlds/storage/world_player_prefs.h"

using Dunmarl::Chunk, Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;
using RNG = Common::Utils::DeterministicRNG;
namespace Standing = Dunmarl::Standing;

REGISTER_COMPONENT(People)

namespace {
constexpr Standing::Body AdultBody{.width = 0.6f, .height = 1.6f};

/// Returns a generator whose numbers depend only on the world and on `index`, a cell or chunk.
RNG RandomFor(Index index) {
  return RNG(std::int32_t(std::hash<Index>()(index) ^ std::size_t(Engine::WorldSeed())));
}

bool IsInTown(Index chunk) {
  auto* towns = Engine::EngineInstance->Owner().Get<Dunmarl::CityManager>();
  const auto* town = towns ? towns->GetNearestCity(chunk) : nullptr;
  if (!town) return false;
  const Index offset = town->index - Dunmarl::CityManager::GetRelativeIndex(chunk);
  return offset.x * offset.x + offset.z * offset.z < town->radius * town->radius;
}

bool IsDoor(std::uint16_t block) {
  return block && block < Engine::Blocks.size() && Engine::Blocks[block] &&
         Engine::Blocks[block]->Owner().Get<Dunmarl::VoxelDoorOpenClose>();
}

engine::Ref<People> presentPeople;

/// True if there is nothing but air and trees above the feet.
bool IsOutside(vec3 feet) {
  for (int height = 2; height < 10; ++height)
    if (Standing::At(feet + engine::Up * float(height)) == Standing::Matter::Built) return false;
  return true;
}

/// Returns a position within a few steps of the door where a person can stand outside the house.
std::optional<vec3> PositionOutsideDoor(Index door) {
  const vec3 sill = door.ToVector3() - engine::Up * 0.5f;
  for (int steps = 1; steps < 5; ++steps)
    for (vec3 direction : {engine::Right, -engine::Right, engine::Forward, -engine::Forward})
      for (float height : {0.0f, -0.5f, -1.0f})
        if (const vec3 feet = sill + direction * float(steps) + engine::Up * height;
            Standing::Fits(feet, AdultBody) && IsOutside(feet))
          return feet;
  return std::nullopt;
}

/// Returns the position, or if the player is near it, one in a random direction from him at which a
/// person may spawn. Otherwise nobody would come home to a meadow on which the player builds.
vec3 AwayFromPlayer(vec3 position) {
  constexpr float Distance = People::MIN_PLAYER_DISTANCE + 2;
  const vec3 player = Player::get()->Feet();
  if (glm::distance(player, position) >= People::MIN_PLAYER_DISTANCE) return position;
  const float yaw = engine::Random::Range(0.0f, 360.0f);
  return player + Distance * (engine::FromEuler({0, yaw, 0}) * engine::Forward);
}

std::optional<vec3> PositionOnMeadow(vec3 home) {
  const auto ground = Standing::GroundBelow(home + engine::Up * 8.0f, 24);
  return ground ? Standing::Nearest(*ground, AdultBody) : std::nullopt;
}
}  // namespace

People* People::get() { return presentPeople; }

void People::OnCreated() {
  presentPeople = this;
  using Dunmarl::ChunkManager;
  ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) { ChunkSpawned(chunk); });
  ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) { ChunkDespawned(chunk); });
}

void People::OnStart() {
  StartRoutine(UpdateResidents());
  StartRoutine(FindFirstMeadow());
}

// Homes

void People::ChunkSpawned(const Chunk& chunk) {
  if (firstMeadow_ && Engine::PositionToChunkIndex(firstMeadow_->ToVector3()) == chunk.ChunkIndex)
    AddResidents(*firstMeadow_, firstPeople, Home::Meadow);
  const int side = chunk.SideLength;
  if (IsInTown(chunk.ChunkIndex)) {
    for (int x = 0; x < side; ++x)
      for (int y = 0; y < side; ++y)
        for (int z = 0; z < side; ++z)
          if (IsDoor(chunk.GetVoxelSimple(x, y, z)))
            AddResidents(chunk.InWorld(x, y, z), 2, Home::Door);
    return;
  }
  RNG random = RandomFor(chunk.ChunkIndex);
  if (random.NextFloat() >= walks) return;
  const int x = int(random.NextUInt32() % unsigned(side)),
            z = int(random.NextUInt32() % unsigned(side));
  for (int y = side - 1; y >= 0; --y)
    if (chunk.GetVoxelSimple(x, y, z) == 0 &&
        Standing::At(chunk.InWorld(x, y - 1, z).ToVector3()) == Standing::Matter::Ground)
      return AddResidents(chunk.InWorld(x, y, z), 2 + int(random.NextUInt32() % 2), Home::Meadow);
}

void People::AddResidents(Index home, int count, Home kind) {
  RNG random = RandomFor(home);
  for (int i = 0; i < count; ++i)
    residents_.push_back({.home = home, .kind = kind, .seed = random.NextFloat()});
}

void People::Invite(Index cell) {
  if (std::ranges::find(residents_, cell, &Resident::home) != residents_.end()) return;
  AddResidents(cell, 1, Home::Mat);
  // Spawning goes on with the resident after `next_`, who is the new one.
  next_ = residents_.size() - 2;
}

void People::Uninvite(Index cell) {
  const auto guest = std::ranges::find(residents_, cell, &Resident::home);
  if (guest == residents_.end()) return;
  if (guest->here && !guest->here->IsTamed()) guest->here->Despawn();
  residents_.erase(guest);
}

void People::ChunkDespawned(const Chunk& chunk) {
  std::erase_if(residents_, [&](const Resident& resident) {
    return Engine::PositionToChunkIndex(resident.home.ToVector3()) == chunk.ChunkIndex;
  });
}

/// Finds the nearest meadow, if possible in the direction that the player faces at the start of the
/// world. It is stored with the world, since the start is known only on the first visit.
engine::Routine People::FindFirstMeadow() {
  constexpr auto MeadowKey = "people.firstMeadow";
  auto isLoading = [] {
    const auto* chunks = Engine::ChunkManagerInstance.Get();
    return !Dunmarl::ChunkManager::Initialized || !chunks || chunks->SpawningChunks();
  };
  do co_await engine::Seconds(0.5);
  while (isLoading());
  if (!Engine::EngineInstance) co_return;
  auto settle = [this](Index meadow) {
    firstMeadow_ = meadow;
    // If the meadow isn't loaded yet, ChunkSpawned adds its people.
    if (const Chunk* chunk = Engine::PositionToChunk(meadow.ToVector3()); chunk && chunk->Spawned)
      AddResidents(meadow, firstPeople, Home::Meadow);
  };
  WorldPlayerPrefs& world = WorldPlayerPrefs::get();
  if (const std::string stored = world.GetString(MeadowKey, ""); !stored.empty())
    if (const auto meadow = Index::FromString(stored)) co_return settle(*meadow);
  const vec3 start = Engine::EngineInstance->startPlayerPosition;
  const float yaw = Engine::EngineInstance->startPlayerYRotation;
  for (float distance = 18; distance < 42; distance += 4)
    for (float turn : {0, 25, -25, 50, -50, 80, -80, 120, -120, 180}) {
      const vec3 direction = engine::FromEuler({0, yaw + turn, 0}) * engine::Forward;
      const auto ground = Standing::GroundBelow(start + distance * direction + engine::Up * 16.0f);
      if (!ground || !Standing::Fits(*ground, {.width = 3, .height = 2})) continue;
      const Index meadow(glm::round(*ground + engine::Up * 0.5f));
      world.SetString(MeadowKey, meadow.ToString());
      co_return settle(meadow);
    }
}

// Spawning and going home

engine::Routine People::UpdateResidents() {
  constexpr float Interval = 0.2f;  // seconds from one resident to the next
  for (;; co_await engine::Seconds(Interval)) {
    if (residents_.empty() || !Player::get()) continue;
    next_ = (next_ + 1) % residents_.size();
    Resident& resident = residents_[next_];
    if (ShouldSpawn(resident))
      Spawn(resident);
    else if (!resident.here)
      continue;
    else if (resident.kind != Home::Door)
      resident.here->Rest(SunController::IsNightNow());
    else if (SunController::IsNightNow())
      SendHome(resident);
  }
}

bool People::ShouldSpawn(const Resident& resident) const {
  if (resident.here || engine::Clock::Time() < resident.nextSpawnTime ||
      (resident.kind == Home::Door && SunController::IsNightNow()))
    return false;
  MobsManager* mobs = MobsManager::get();
  if (!mobs || mobs->CountWildMobs() >= MobsManager::MAX_WILD_MOBS) return false;
  const auto people = engine::FindAll<HumanMob>();
  if (resident.kind != Home::Mat &&
      std::ranges::count(people, false, &HumanMob::IsTamed) >= MAX_PEOPLE)
    return false;
  // A person who is already in the world, or is stored as the player's friend, isn't spawned again.
  auto isSame = [&](const HumanMob* person) { return person->seed() == resident.seed; };
  return std::ranges::none_of(people, isSame) && !HumanMob::IsRemembered(resident.seed);
}

void People::Spawn(Resident& resident) {
  // If the resident can't be spawned now, the next try is RetryTime seconds later. A resident who
  // was spawned isn't spawned again for RespawnTime seconds.
  constexpr double RetryTime = 5, RespawnTime = 30;
  resident.nextSpawnTime = engine::Clock::Time() + RetryTime;
  const vec3 home = resident.home.ToVector3();
  const auto position = resident.kind == Home::Door ? PositionOutsideDoor(resident.home)
                        : resident.kind == Home::Meadow
                            ? PositionOnMeadow(AwayFromPlayer(home))
                            : Standing::Nearest(home - engine::Up * 0.44f, AdultBody);
  MobsManager* mobs = MobsManager::get();
  if (!position || !mobs) return;
  if (resident.kind != Home::Mat &&
      glm::distance(Player::get()->Feet(), *position) < MIN_PLAYER_DISTANCE)
    return;
  auto* person = dynamic_cast<HumanMob*>(mobs->Spawn({.kind = MobsContainer::GetMobByName("Person"),
                                                      .position = *position,
                                                      .randomNumber = resident.seed}));
  if (!person) return;
  person->home = resident.kind == Home::Meadow ? home : *position;
  resident.here = *person;
  resident.nextSpawnTime = engine::Clock::Time() + RespawnTime;
}

void People::SendHome(Resident& resident) {
  // Persons within PlayerDistance units of the player stay, and those farther than DespawnDistance
  // from him despawn. The others walk home, and enter when they are within DoorDistance of it.
  constexpr float DoorDistance = 2, DespawnDistance = 40, PlayerDistance = 3.5f;
  // A person who went in stays in the house for at least this many seconds.
  constexpr double SleepTime = 20;
  HumanMob& person = *resident.here;
  const float distance = glm::distance(Player::get()->Feet(), person.groundPosition());
  if (person.IsTamed() || distance < PlayerDistance) return;
  if (distance > DespawnDistance) return person.Despawn();
  if (glm::distance(person.groundPosition(), *person.home) > DoorDistance) {
    person.DisableBehaviourTree(MobNavigator::TIMEOUT_AFTER);
    person.navigator()->speed = person.wanderSpeed;
    person.navigator()->SetDestination(*person.home);
  } else if (person.Enabled()) {
    resident.nextSpawnTime = engine::Clock::Time() + SleepTime;
    StartRoutine(EnterHouse(person, resident.home.ToVector3() - engine::Up * 0.5f));
  }
}

/// Moves the person through the closed door, and despawns him there.
engine::Routine People::EnterHouse(engine::Ref<HumanMob> person, vec3 door) {
  // The person walks in at Pace units a second, and despawns within Inside units of the door.
  constexpr float Pace = 1.6f, Inside = 0.3f;
  person->SetEnabled(false);  // the mob itself would stop at the door
  if (auto* animator = person->animator()) animator->SetBool("walking", true);
  while (person && !person->IsTamed() && glm::distance(person->groundPosition(), door) > Inside) {
    const vec3 direction = door - person->groundPosition();
    person->TurnTowards(Horizontal(direction), 360 * engine::Clock::Delta());
    person->Owner().SetPosition(person->groundPosition() +
                                engine::Normalized(direction) * Pace * engine::Clock::Delta());
    co_await engine::NextFrame();
  }
  if (!person) co_return;
  if (person->IsTamed())  // the player has just made friends with the person
    person->SetEnabled(true);
  else
    person->Despawn();
}
