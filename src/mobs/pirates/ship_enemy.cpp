#include "mobs/pirates/ship_enemy.h"

#include "combat/ship_damage.h"
#include "engine/core/clock.h"
#include "engine/graphics/particles.h"
#include "interactive/pickups.h"
#include "mobs/horizontal.h"
#include "mobs/nodes.h"
#include "mobs/pirates/sea_chart.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"

using namespace Common::BehaviourTrees;
using engine::vec3;

REGISTER_COMPONENT(ShipMobNavigator)
REGISTER_COMPONENT(ShipEnemy)

namespace {

/// What a ball must hit: him, the hull below him, or the water above him, where it bursts.
vec3 HeartOf(const Player& player) {
  constexpr float AboveWater = 0.6f;
  if (const engine::Object* vehicle = Combat::PlayersVehicle())
    return vehicle->Position() + AboveWater * engine::Up;
  const vec3 him = player.Owner().Position();
  return {him.x, std::max(him.y, SeaChart::Now().surface()), him.z};
}
}  // namespace

// How it sails

void ShipMobNavigator::SetDestination(vec3 point) {
  destination_ = point;
  StartMovement();
}

/// Whoever decides has a look some times a second.
bool ShipMobNavigator::EndMovementCondition() const {
  return DistanceToDestination() < MIN_OFFSET_TO_APPLY_DESTINATION;
}

vec3 ShipMobNavigator::AwayFromOthers() const {
  constexpr float Apart = 11;
  vec3 aside{0};
  if (MobsManager* mobs = MobsManager::get())
    for (const auto& other : mobs->spawnedMobs()) {
      if (!other || other == &mob() || !engine::As<ShipEnemy>(other.Get())) continue;
      const vec3 between = Horizontal(mob().groundPosition() - other->groundPosition());
      if (const float far = glm::length(between); far < Apart && far > 0)
        aside += between / far * (1 - far / Apart);
    }
  return aside;
}

void ShipMobNavigator::UpdateMovement() {
  constexpr float Ahead = 4, Slowest = 0.3f, GathersWay = 0.03f;
  const SeaChart& sea = SeaChart::Now();
  const vec3 here = mob().groundPosition(), bow = Horizontal(Owner().Forward());
  const vec3 way = engine::Normalized(WayToDestination() + 1.5f * AwayFromOthers());
  TurnTowards(way);
  const bool isFree = sea.HasRoom(here + bow * Ahead) || !sea.HasRoom(here);
  const float pace = isFree ? speed * std::max(glm::dot(bow, way), Slowest) : 0;
  const float now = glm::dot(mob().Velocity(), bow);
  vec3 velocity = bow * std::lerp(now, pace, isFree ? GathersWay : 0.2f);
  velocity.y = std::clamp((sea.surface() - here.y) * 3, -2.0f, 2.0f);
  mob().SetVelocity(velocity);
}

// What it does

void ShipEnemy::OnStart() {
  attackRange = shootRange;
  allowDamagingVehicles = true;
  useGravity = false;
  for (Turret* cannon : Owner().GetAllInChildren<Turret>()) cannons_.push_back(*cannon);
  circleDirection_ = engine::Random::Range(0, 2) ? 1.0f : -1.0f;
  EnemyMob::OnStart();
}

struct ShipEnemy::SailNode : OccasionalNode {
  explicit SailNode(ShipEnemy& ship) : OccasionalNode(ship, 0.3f) {}
  bool Ask() override { return static_cast<ShipEnemy&>(mob).Sail(); }
};
struct ShipEnemy::ShootNode : MobNode {
  using MobNode::MobNode;
  void Update() override { static_cast<ShipEnemy&>(mob).Aim(); }
};

Mob::Top ShipEnemy::ConstructTopParallelNode() {
  auto top = Mob::ConstructTopParallelNode();
  top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), Make<SailNode>(*this),
                              Make<AimAtTargetNode>(*this, shootMaxOffDegrees)));
  top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), Make<ShootNode>(*this)));
  return top;
}

bool ShipEnemy::Sail() {
  constexpr float Circles = 0.75f;                 // part of its range
  constexpr float Far = 36, Hurry = 2.2f;          // who flees over the sea isn't left in peace
  constexpr float Stretch = 12, Broadside = 0.6f;  // units; part of its speed
  const Player* player = FindPrey();
  if (!player) {
    navigator()->ForceEndMovement();
    return true;
  }
  const SeaChart& sea = SeaChart::Now();
  const vec3 here = groundPosition(), between = Horizontal(player->Feet() - here),
             there = engine::Normalized(between);
  const float away = glm::length(between);
  // Left so far behind that the land there is about to go, it meets him somewhere else.
  constexpr float Lost = 50, Nearest = 36, Farthest = 44;
  if (const auto ahead = away > Lost ? sea.Offing(Nearest, Farthest) : std::nullopt) {
    Owner().SetPosition(*ahead);
    return true;
  }
  const bool sees = !Combat::IsLandBetween(here + 2.0f * engine::Up, player->Owner().Position());
  if (away > shootRange || !sees) {
    navigator()->speed = runSpeed * (away > Far ? Hurry : 1);
    navigator()->SetDestination(sea.Next(here).value_or(player->Feet()));
    return true;
  }
  navigator()->speed = runSpeed * Broadside;
  const float tooFar = std::clamp((away / shootRange - Circles) * 3, -0.8f, 0.8f);
  for (int tries = 0; tries < 2; ++tries, circleDirection_ = -circleDirection_) {
    const vec3 along = circleDirection_ * glm::cross(engine::Up, there);
    const vec3 next = here + engine::Normalized(along + there * tooFar) * Stretch;
    if (sea.HasRoom(next) && sea.HasRoom((here + next) / 2.0f)) {
      navigator()->SetDestination(next);
      return true;
    }
  }
  return false;
}

void ShipEnemy::LootAtSideway(vec3 point) {
  constexpr float Ahead = 12;
  const vec3 here = groundPosition(), way = point - here;
  const float side = glm::dot(Owner().Right(), way) < 0 ? 1.0f : -1.0f;
  navigator()->speed = 0;
  navigator()->SetDestination(here +
                              side * Ahead * engine::Normalized(glm::cross(engine::Up, way)));
}

void AimAtTargetNode::Update() {
  const Player* player = FindPrey();
  if (!player) return Answer(false);
  ship_.LootAtSideway(player->Feet());
  const vec3 way = player->Feet() - mob.groundPosition();
  const float bearing = glm::degrees(std::atan2(way.x, way.z)) - mob.Owner().Angles().y;
  const bool isAbeam = std::abs(std::remainder(bearing - 90, 180.0f)) < aimOffDegree_;
  status = isAbeam ? Status::SUCCESS : Status::RUNNING;
}

// Its cannons

vec3 ShipEnemy::AimsAt() const {
  constexpr float Follows = 0.5f;  // part of the way that the target will go meanwhile
  const Player* player = Player::get();
  if (!player) return groundPosition() + Owner().Forward();
  const vec3 at = HeartOf(*player);
  const float speed = cannons_.empty() ? 1 : cannons_.front()->gun.shellSpeed;
  return at + Follows * targetVelocity_ * (glm::distance(at, groundPosition()) / speed);
}

std::vector<Turret*> ShipEnemy::Bearing(vec3 point) const {
  std::vector<Turret*> bearing;
  for (Turret* cannon : cannons_)
    if (cannon && cannon->IsAimedAt(point, shootMaxOffDegrees)) bearing.push_back(cannon);
  return bearing;
}

void ShipEnemy::Aim() {
  const float seconds = engine::Clock::PhysicsDelta();
  const Player* player = FindPrey();
  if (!player) return;
  const vec3 at = HeartOf(*player);
  const vec3 moved = Horizontal(at - std::exchange(lastTargetPosition_, at)) / seconds;
  constexpr float Fastest = 20;  // what is faster was no way
  if (glm::length(moved) < Fastest) targetVelocity_ += (moved - targetVelocity_) * 0.05f;
  const vec3 aim = AimsAt();
  for (Turret* cannon : cannons_)
    if (cannon) cannon->AimAt(aim, seconds);
  constexpr float Interval = 0.25f;
  const double now = engine::Clock::Time();
  if (now < std::max(nextCheckTime_, nextBroadsideTime_) || isFiring_) return;
  nextCheckTime_ = now + Interval;
  if (glm::distance(at, groundPosition()) < shootRange && !Bearing(aim).empty() &&
      Reaches(player->Owner()))
    StartRoutine(Broadside());
}

engine::Routine ShipEnemy::Broadside() {
  constexpr float Fuse = 0.9f, OneByOne = 0.22f, Recoil = 28;
  isFiring_ = true;
  Say(attackSound);
  for (Turret* cannon : Bearing(AimsAt()))
    if (engine::Object* fuse = cannon->Owner().Find("fuse"))
      if (auto* sparks = fuse->Get<engine::ParticleSystem>()) sparks->Emit(3);
  co_await engine::Seconds(Fuse);
  const std::vector<Turret*> bearing = Bearing(AimsAt());
  std::vector<engine::Ref<Turret>> loaded;
  for (Turret* cannon : bearing) loaded.emplace_back(*cannon);
  if (!Combat::PlayersVehicle() && loaded.size() > 1)  // one man isn't a ship
    loaded = {loaded[engine::Random::Range(0, int(loaded.size()))]};
  for (const auto& cannon : loaded) {
    if (!cannon) continue;
    cannon->Shoot(Victims(), &Owner());
    rollSpeed_ +=
        Recoil / float(loaded.size()) * glm::dot(cannon->Owner().Forward(), Owner().Right());
    co_await engine::Seconds(OneByOne);
  }
  isFiring_ = false;
  nextBroadsideTime_ = engine::Clock::Time() + (loaded.empty() ? 1 : afterShootCooldown);
}

void ShipEnemy::Push(vec3 speed) {
  constexpr float Rolls = 6;
  rollSpeed_ += Rolls * glm::dot(speed, Owner().Right());
}

/// On the waves, and from what hits it.
void ShipEnemy::OnFrame() {
  EnemyMob::OnFrame();
  constexpr float Righting = 9, Damping = 1.6f, Widest = 14;
  const float seconds = std::min(engine::Clock::Delta(), 0.05f);
  rollSpeed_ += (-Righting * roll_ - Damping * rollSpeed_) * seconds;
  roll_ = std::clamp(roll_ + rollSpeed_ * seconds, -Widest, Widest);
  const float time = float(std::fmod(engine::Clock::Time(), 1000)) + groundPosition().x / 5;
  if (chassis && !Owner().Get<Health>()->IsDead())
    chassis->SetLocalAngles({1.2f * std::sin(0.9f * time), 0, 2 * std::sin(1.3f * time) - roll_});
}

void ShipEnemy::Die() {
  if (chassis) SinkingShip::Begin(*chassis, sinksWith);
  using engine::Random::Range;
  auto drop = [this](Pickup pickup) {
    pickup.floats = true;
    const vec3 aside(Range(-2.0f, 2.0f), 1, Range(-2.0f, 2.0f));
    Pickups::Drop(std::move(pickup), groundPosition() + aside, Pickups::RandomPush());
  };
  for (int resource : cargo) drop(ResourcePickup(resource));
  for (int i = 0; i < coins; ++i) drop(CoinPickup(2));
  EnemyMob::Die();
}
