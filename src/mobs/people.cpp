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

using Dunmarl::Chunk, Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;
using RNG = Common::Utils::DeterministicRNG;
namespace Standing = Dunmarl::Standing;

REGISTER_COMPONENT(People)

namespace {
constexpr Standing::Body Grown{.width = 0.6f, .height = 1.6f};

/// The same numbers for the same place of a world.
RNG LuckOf(Index place) {
  return RNG(std::int32_t(std::hash<Index>()(place) ^ std::size_t(Engine::WorldSeed())));
}

bool IsInTown(Index chunk) {
  auto* towns = Engine::EngineInstance->Owner().Get<Dunmarl::CityManager>();
  const auto* town = towns ? towns->GetNearestCity(chunk) : nullptr;
  if (!town) return false;
  const Index away = town->index - Dunmarl::CityManager::GetRelativeIndex(chunk);
  return away.x * away.x + away.z * away.z < town->radius * town->radius;
}

bool IsDoor(std::uint16_t block) {
  return block && block < Engine::Blocks.size() && Engine::Blocks[block] &&
         Engine::Blocks[block]->Owner().Get<Dunmarl::VoxelDoorOpenClose>();
}

engine::Ref<People> presentPeople;

/// Nothing but the sky and trees above.
bool IsOutside(vec3 feet) {
  for (int height = 2; height < 10; ++height)
    if (Standing::At(feet + engine::Up * float(height)) == Standing::Matter::Built) return false;
  return true;
}

/// Some steps before the house.
std::optional<vec3> BeforeDoor(Index door) {
  const vec3 sill = door.ToVector3() - engine::Up * 0.5f;
  for (int steps = 1; steps < 5; ++steps)
    for (vec3 way : {engine::Right, -engine::Right, engine::Forward, -engine::Forward})
      for (float height : {0.0f, -0.5f, -1.0f})
        if (const vec3 feet = sill + way * float(steps) + engine::Up * height;
            Standing::Fits(feet, Grown) && IsOutside(feet))
          return feet;
  return std::nullopt;
}

std::optional<vec3> OnMeadow(Index home) {
  const auto ground = Standing::GroundBelow(home.ToVector3() + engine::Up * 8.0f, 24);
  return ground ? Standing::Nearest(*ground, Grown) : std::nullopt;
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
  StartRoutine(ComeAndGo());
  StartRoutine(FindMeetingPlace());
}

// Who lives where

void People::ChunkSpawned(const Chunk& chunk) {
  if (meetingPlace_ && Engine::PositionToChunkIndex(meetingPlace_->ToVector3()) == chunk.ChunkIndex)
    AddResidents(*meetingPlace_, firstPeople, Home::Meadow);
  const int side = chunk.SideLength;
  if (IsInTown(chunk.ChunkIndex)) {
    for (int x = 0; x < side; ++x)
      for (int y = 0; y < side; ++y)
        for (int z = 0; z < side; ++z)
          if (IsDoor(chunk.GetVoxelSimple(x, y, z)))
            AddResidents(chunk.InWorld(x, y, z), 2, Home::Door);
    return;
  }
  RNG luck = LuckOf(chunk.ChunkIndex);
  if (luck.NextFloat() >= walks) return;
  const int x = int(luck.NextUInt32() % unsigned(side)),
            z = int(luck.NextUInt32() % unsigned(side));
  for (int y = side - 1; y > 0; --y)
    if (chunk.GetVoxelSimple(x, y, z) == 0 &&
        Standing::At(chunk.InWorld(x, y - 1, z).ToVector3()) == Standing::Matter::Ground)
      return AddResidents(chunk.InWorld(x, y, z), 2 + int(luck.NextUInt32() % 2), Home::Meadow);
}

void People::AddResidents(Index home, int count, Home kind) {
  RNG luck = LuckOf(home);
  for (int i = 0; i < count; ++i)
    residents_.push_back({.home = home, .kind = kind, .seed = luck.NextFloat()});
}

void People::Invite(Index cell) {
  if (std::ranges::find(residents_, cell, &Resident::home) != residents_.end()) return;
  AddResidents(cell, 1, Home::Mat);
  next_ = residents_.size() - 2;  // he is the next one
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

/// On the first meadow before the player who begins here.
engine::Routine People::FindMeetingPlace() {
  auto isLoading = [] {
    const auto* chunks = Engine::ChunkManagerInstance.Get();
    return !Dunmarl::ChunkManager::Initialized || !chunks || chunks->SpawningChunks();
  };
  do co_await engine::Seconds(0.5);
  while (isLoading());
  if (!Engine::EngineInstance) co_return;
  const vec3 start = Engine::EngineInstance->startPlayerPosition;
  const float ahead = Engine::EngineInstance->startPlayerYRotation;
  for (float far = 18; far < 42; far += 4)
    for (float turn : {0, 25, -25, 50, -50, 80, -80, 120, -120, 180}) {
      const vec3 way = engine::FromEuler({0, ahead + turn, 0}) * engine::Forward;
      const auto ground = Standing::GroundBelow(start + far * way + engine::Up * 16.0f);
      if (!ground || !Standing::Fits(*ground, {.width = 3, .height = 2})) continue;
      meetingPlace_ = Index(glm::round(*ground + engine::Up * 0.5f));
      AddResidents(*meetingPlace_, firstPeople, Home::Meadow);
      co_return;
    }
}

// Coming and going

engine::Routine People::ComeAndGo() {
  constexpr float Interval = 0.2f;
  for (;; co_await engine::Seconds(Interval)) {
    if (residents_.empty() || !Player::get()) continue;
    next_ = (next_ + 1) % residents_.size();
    Resident& resident = residents_[next_];
    if (IsDue(resident))
      Spawn(resident);
    else if (!resident.here)
      continue;
    else if (resident.kind != Home::Door)
      resident.here->Rest(SunController::IsNightNow());
    else if (SunController::IsNightNow())
      SendHome(resident);
  }
}

bool People::IsDue(const Resident& resident) const {
  if (resident.here || engine::Clock::Time() < resident.nextSpawnTime ||
      (resident.kind == Home::Door && SunController::IsNightNow()))
    return false;
  MobsManager* mobs = MobsManager::get();
  if (!mobs || mobs->CountWildOnes() >= MobsManager::MOST_WILD_ONES) return false;
  const auto people = engine::FindAll<HumanMob>();
  if (resident.kind != Home::Mat && std::ranges::count(people, false, &HumanMob::IsTamed) >= MOST)
    return false;
  // He may have strayed over the border of the loaded land, or be somebody's friend.
  auto isHe = [&](const HumanMob* person) { return person->seed() == resident.seed; };
  return std::ranges::none_of(people, isHe) && !HumanMob::IsRemembered(resident.seed);
}

void People::Spawn(Resident& resident) {
  constexpr double TriesAgain = 5, ComesAgain = 30;  // seconds
  resident.nextSpawnTime = engine::Clock::Time() + TriesAgain;
  const vec3 home = resident.home.ToVector3();
  const auto place = resident.kind == Home::Door ? BeforeDoor(resident.home)
                     : resident.kind == Home::Meadow
                         ? OnMeadow(resident.home)
                         : Standing::Nearest(home - engine::Up * 0.44f, Grown);
  MobsManager* mobs = MobsManager::get();
  if (!place || !mobs) return;
  if (resident.kind != Home::Mat && glm::distance(Player::get()->Feet(), *place) < NEVER_NEARER)
    return;
  auto* person = dynamic_cast<HumanMob*>(mobs->Spawn({.kind = MobsContainer::GetMobByName("Person"),
                                                      .place = *place,
                                                      .randomNumber = resident.seed}));
  if (!person) return;
  person->home = *place;
  resident.here = *person;
  resident.nextSpawnTime = engine::Clock::Time() + ComesAgain;
}

void People::SendHome(Resident& resident) {
  constexpr float AtTheDoor = 2, OutOfSight = 40, WithThePlayer = 3.5f;
  constexpr double Sleeps = 20;
  HumanMob& person = *resident.here;
  const float away = glm::distance(Player::get()->Feet(), person.groundPosition());
  if (person.IsTamed() || away < WithThePlayer) return;
  if (away > OutOfSight) return person.Despawn();
  if (glm::distance(person.groundPosition(), *person.home) > AtTheDoor) {
    person.DisableBehaviourTree(MobNavigator::TIMEOUT_AFTER);
    person.navigator()->speed = person.wanderSpeed;
    person.navigator()->SetDestination(*person.home);
  } else if (person.Enabled()) {
    resident.nextSpawnTime = engine::Clock::Time() + Sleeps;
    StartRoutine(GoIn(person, resident.home.ToVector3() - engine::Up * 0.5f));
  }
}

/// Through the door, which needn't be opened for that.
engine::Routine People::GoIn(engine::Ref<HumanMob> person, vec3 door) {
  constexpr float Pace = 1.6f, Inside = 0.3f;
  person->SetEnabled(false);  // it would stop at the door
  if (auto* animator = person->animator()) animator->SetBool("walking", true);
  while (person && !person->IsTamed() && glm::distance(person->groundPosition(), door) > Inside) {
    const vec3 way = door - person->groundPosition();
    person->TurnTowards(Horizontal(way), 360 * engine::Clock::Delta());
    person->Owner().SetPosition(person->groundPosition() +
                                engine::Normalized(way) * Pace * engine::Clock::Delta());
    co_await engine::NextFrame();
  }
  if (!person) co_return;
  if (person->IsTamed())  // who has just become a friend stays
    person->SetEnabled(true);
  else
    person->Despawn();
}
