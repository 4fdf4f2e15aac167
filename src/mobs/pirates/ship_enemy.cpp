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

/// Returns the point to aim at: the hull of the player's vehicle, the player himself, or the
/// surface above a diving player, where a cannonball explodes.
vec3 TargetPointOf(const Player& player) {
  constexpr float AboveWater = 0.6f;
  if (const engine::Object* vehicle = Combat::PlayersVehicle())
    return vehicle->Position() + AboveWater * engine::Up;
  const vec3 position = player.Owner().Position();
  return {position.x, std::max(position.y, SeaChart::Current().surface()), position.z};
}
}  // namespace

// Sailing

void ShipMobNavigator::SetDestination(vec3 point) {
  destination_ = point;
  StartMovement();
}

/// The movement ends only when the ship arrives. It needs no timeout, because SailNode sets a new
/// destination every 0.3 seconds.
bool ShipMobNavigator::EndMovementCondition() const {
  return DistanceToDestination() < MIN_OFFSET_TO_APPLY_DESTINATION;
}

vec3 ShipMobNavigator::AwayFromOthers() const {
  // A ship keeps away from other ships that are nearer than this many units.
  constexpr float Spacing = 11;
  vec3 separation{0};
  if (MobsManager* mobs = MobsManager::get())
    for (const auto& other : mobs->spawnedMobs()) {
      if (!other || other == &mob() || !engine::As<ShipEnemy>(other.Get())) continue;
      const vec3 between = Horizontal(mob().groundPosition() - other->groundPosition());
      if (const float distance = glm::length(between); distance < Spacing && distance > 0)
        separation += between / distance * (1 - distance / Spacing);
    }
  return separation;
}

void ShipMobNavigator::UpdateMovement() {
  // The ship brakes if there is no open water this many units ahead.
  constexpr float LookAhead = 4;
  constexpr float MinPace = 0.3f;  // a fraction of the speed, while the ship turns round
  // In each physics step, the speed changes by the fraction SpeedUp of what is missing to the
  // wanted speed, or by the fraction Brake when the ship must stop.
  constexpr float SpeedUp = 0.03f, Brake = 0.2f;
  const SeaChart& sea = SeaChart::Current();
  const vec3 here = mob().groundPosition(), bow = Horizontal(Owner().Forward());
  const vec3 direction = engine::Normalized(DirectionToDestination() + 1.5f * AwayFromOthers());
  TurnTowards(direction);
  const bool isFree = sea.IsNavigable(here + bow * LookAhead) || !sea.IsNavigable(here);
  const float pace = isFree ? speed * std::max(glm::dot(bow, direction), MinPace) : 0;
  const float now = glm::dot(mob().Velocity(), bow);
  vec3 velocity = bow * std::lerp(now, pace, isFree ? SpeedUp : Brake);
  velocity.y = std::clamp((sea.surface() - here.y) * 3, -2.0f, 2.0f);
  mob().SetVelocity(velocity);
}

// Decisions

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
  bool Check() override { return static_cast<ShipEnemy&>(mob).Sail(); }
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

void ShipEnemy::SailHome() {
  const auto* health = Owner().Get<Health>();
  if (!health || health->IsDead()) return;
  sailsHome_ = true;
  StopRoutines();  // stops a broadside that has begun
  if (health->hp() <= health->maxHp / 2) Combat::Strike(Owner(), health->hp(), vec3(0));
}

void ShipEnemy::SailAway(const Player& player) {
  constexpr float Far = 42;  // units from the player at which the ship disappears
  constexpr float Step = 12;
  constexpr float Pace = 0.6f;  // a fraction of its speed, so that the player can overtake it
  // A ship that moves less than a unit in this many seconds is stuck, for example in a bay.
  constexpr double Patience = 8;
  const vec3 here = groundPosition(), between = Horizontal(here - player.Feet());
  if (glm::distance(here, lastProgress_) > 1) {
    lastProgress_ = here;
    lastProgressTime_ = engine::Clock::Time();
  }
  const bool isStuck = engine::Clock::Time() > lastProgressTime_ + Patience;
  if (isStuck || glm::length(between) > Far) {
    if (Combat::IsSeen(here)) SeaChart::HideInFog(here);
    return Despawn();
  }
  navigator()->speed = Pace * runSpeed;
  navigator()->SetDestination(SeaChart::Current()
                                  .Next(here, SeaChart::Course::Away)
                                  .value_or(here + Step * engine::Normalized(between)));
}

bool ShipEnemy::Sail() {
  // The ship circles round the player at this fraction of its firing range.
  constexpr float CircleRadius = 0.75f;
  // A ship that follows the player from more than ChaseDistance units away is ChaseFactor times as
  // fast.
  constexpr float ChaseDistance = 36, ChaseFactor = 2.2f;
  // Around the player, the ship sails to points that are Step units ahead, at the fraction
  // BroadsideFactor of its speed.
  constexpr float Step = 12, BroadsideFactor = 0.6f;
  if (const Player* player = Player::get(); player && sailsHome_) {
    SailAway(*player);
    return true;
  }
  const Player* player = FindPrey();
  if (!player) {
    navigator()->ForceEndMovement();
    return true;
  }
  const SeaChart& sea = SeaChart::Current();
  const vec3 here = groundPosition(), between = Horizontal(player->Feet() - here),
             toPlayer = engine::Normalized(between);
  const float distance = glm::length(between);
  // A ship more than LostDistance units from the player would soon despawn with its chunk, so it is
  // moved to a place that is between MinDistance and MaxDistance units from him.
  constexpr float LostDistance = 50, MinDistance = 36, MaxDistance = 44;
  if (const auto closer =
          distance > LostDistance ? sea.SpawnPosition(MinDistance, MaxDistance) : std::nullopt) {
    Owner().SetPosition(*closer);
    return true;
  }
  const bool sees = !Combat::IsLandBetween(here + 2.0f * engine::Up, player->Owner().Position());
  if (distance > shootRange || !sees) {
    navigator()->speed = runSpeed * (distance > ChaseDistance ? ChaseFactor : 1);
    navigator()->SetDestination(sea.Next(here).value_or(player->Feet()));
    return true;
  }
  navigator()->speed = runSpeed * BroadsideFactor;
  const float tooFar = std::clamp((distance / shootRange - CircleRadius) * 3, -0.8f, 0.8f);
  for (int tries = 0; tries < 2; ++tries, circleDirection_ = -circleDirection_) {
    const vec3 sideways = circleDirection_ * glm::cross(engine::Up, toPlayer);
    const vec3 next = here + engine::Normalized(sideways + toPlayer * tooFar) * Step;
    if (sea.IsNavigable(next) && sea.IsNavigable((here + next) / 2.0f)) {
      navigator()->SetDestination(next);
      return true;
    }
  }
  return false;
}

void ShipEnemy::LootAtSideway(vec3 point) {
  constexpr float Distance = 12;  // units to the point that the ship turns its bow to
  const vec3 here = groundPosition(), toPoint = point - here;
  const float side = glm::dot(Owner().Right(), toPoint) < 0 ? 1.0f : -1.0f;
  navigator()->speed = 0;
  navigator()->SetDestination(here + side * Distance *
                                         engine::Normalized(glm::cross(engine::Up, toPoint)));
}

void AimAtTargetNode::Update() {
  const Player* player = FindPrey();
  if (!player) return Answer(false);
  ship_.LootAtSideway(player->Feet());
  const vec3 toPlayer = player->Feet() - mob.groundPosition();
  const float bearing = glm::degrees(std::atan2(toPlayer.x, toPlayer.z)) - mob.Owner().Angles().y;
  const bool isAbeam = std::abs(std::remainder(bearing - 90, 180.0f)) < aimOffDegree_;
  status = isAbeam ? Status::SUCCESS : Status::RUNNING;
}

// Cannons

vec3 ShipEnemy::AimPoint() const {
  // The cannons aim ahead of a moving target, but only by this fraction of the distance that it
  // moves while the shell flies. That lets the player evade the shell.
  constexpr float LeadFraction = 0.5f;
  const Player* player = Player::get();
  if (!player) return groundPosition() + Owner().Forward();
  const vec3 at = TargetPointOf(*player);
  const float speed = cannons_.empty() ? 1 : cannons_.front()->gun.shellSpeed;
  return at + LeadFraction * targetVelocity_ * (glm::distance(at, groundPosition()) / speed);
}

std::vector<Turret*> ShipEnemy::CannonsAimedAt(vec3 point) const {
  std::vector<Turret*> aimed;
  for (Turret* cannon : cannons_)
    if (cannon && cannon->IsAimedAt(point, shootMaxOffDegrees)) aimed.push_back(cannon);
  return aimed;
}

void ShipEnemy::Aim() {
  const float seconds = engine::Clock::PhysicsDelta();
  const Player* player = FindPrey();
  if (!player || sailsHome_) return;
  const vec3 at = TargetPointOf(*player);
  const vec3 velocity = Horizontal(at - std::exchange(lastTargetPosition_, at)) / seconds;
  constexpr float MaxTravelSpeed = 20;  // units a second; a faster move is a teleport
  if (glm::length(velocity) < MaxTravelSpeed)
    targetVelocity_ += (velocity - targetVelocity_) * 0.05f;
  const vec3 aim = AimPoint();
  for (Turret* cannon : cannons_)
    if (cannon) cannon->AimAt(aim, seconds);
  // Every so many seconds, the ship checks whether its cannons can hit the player.
  constexpr float Interval = 0.25f;
  const double now = engine::Clock::Time();
  if (now < std::max(nextCheckTime_, nextBroadsideTime_) || isFiring_) return;
  nextCheckTime_ = now + Interval;
  if (glm::distance(at, groundPosition()) < shootRange && !CannonsAimedAt(aim).empty() &&
      Reaches(player->Owner()))
    StartRoutine(Broadside());
}

engine::Routine ShipEnemy::Broadside() {
  // The first cannon fires FuseTime seconds after the fuses were lit, and the others follow every
  // ShotInterval seconds.
  constexpr float FuseTime = 0.9f, ShotInterval = 0.22f;
  constexpr float Recoil = 28;  // degrees a second by which a whole broadside rolls the ship
  isFiring_ = true;
  Say(attackSound);
  for (Turret* cannon : CannonsAimedAt(AimPoint()))
    if (engine::Object* fuse = cannon->Owner().Find("fuse"))
      if (auto* sparks = fuse->Get<engine::ParticleSystem>()) sparks->Emit(3);
  co_await engine::Seconds(FuseTime);
  std::vector<engine::Ref<Turret>> loaded;
  for (Turret* cannon : CannonsAimedAt(AimPoint())) loaded.emplace_back(*cannon);
  if (!Combat::PlayersVehicle() && loaded.size() > 1)  // only one cannon shoots at a player on foot
    loaded = {loaded[engine::Random::Range(0, int(loaded.size()))]};
  for (const auto& cannon : loaded) {
    if (!cannon) continue;
    cannon->Shoot(Victims(), &Owner());
    rollSpeed_ +=
        Recoil / float(loaded.size()) * glm::dot(cannon->Owner().Forward(), Owner().Right());
    co_await engine::Seconds(ShotInterval);
  }
  isFiring_ = false;
  nextBroadsideTime_ = engine::Clock::Time() + (loaded.empty() ? 1 : afterShootCooldown);
}

void ShipEnemy::Push(vec3 speed) {
  // A push of one unit a second to the side rolls the ship by this many degrees a second.
  constexpr float RollFactor = 6;
  rollSpeed_ += RollFactor * glm::dot(speed, Owner().Right());
}

/// Rolls the model on the waves and after hits, like a damped spring.
void ShipEnemy::OnFrame() {
  EnemyMob::OnFrame();
  constexpr float Righting = 9, Damping = 1.6f, MaxRoll = 14;
  const float seconds = std::min(engine::Clock::Delta(), 0.05f);
  rollSpeed_ += (-Righting * roll_ - Damping * rollSpeed_) * seconds;
  roll_ = std::clamp(roll_ + rollSpeed_ * seconds, -MaxRoll, MaxRoll);
  const float time = float(std::fmod(engine::Clock::Time(), 1000)) + groundPosition().x / 5;
  if (chassis && !Owner().Get<Health>()->IsDead())
    chassis->SetLocalAngles({1.2f * std::sin(0.9f * time), 0, 2 * std::sin(1.3f * time) - roll_});
}

void ShipEnemy::Die() {
  if (chassis) SinkingShip::Begin(*chassis, sinksWith);
  using engine::Random::Range;
  auto drop = [this](Pickup pickup) {
    pickup.floats = true;
    const vec3 offset(Range(-2.0f, 2.0f), 1, Range(-2.0f, 2.0f));
    Pickups::Drop(std::move(pickup), groundPosition() + offset, Pickups::RandomPush());
  };
  for (int resource : cargo) drop(ResourcePickup(resource));
  for (int i = 0; i < coins; ++i) drop(CoinPickup(2));
  EnemyMob::Die();
}
