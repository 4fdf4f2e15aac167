/*
 * Lets soldiers aim, shoot and throw grenades, and lets recruits do the same beside the player.
 * Attack stores the point to aim at and whether a grenade is meant, OnPhysicsStep turns the
 * soldier towards that point, and DealHit then shoots or throws. The behaviour nodes decide when
 * to attack and where to run.
 */
#include "mobs/army/soldiers.h"

#include "combat/weapons/grenade.h"
#include "common/core/random.h"
#include "engine/core/clock.h"
#include "mobs/army/enemy_machine.h"
#include "mobs/army/run_to_player.h"
#include "mobs/following.h"
#include "mobs/horizontal.h"
#include "player/player.h"

using namespace Common::BehaviourTrees;
using engine::vec3;

REGISTER_COMPONENT(ShootingEnemy)
REGISTER_COMPONENT(Soldier)

namespace {
// The key of the saved health. If it changes, Recall no longer finds the health in older records
// and keeps the current one.
constexpr const char* Hp = "hp";
}  // namespace

void ShootingEnemy::OnStart() {
  // The gun decides the range, whatever the template has set.
  attackRange = gun.shootRange;
  if (setRandomSuit) SetRandomSuit();
  EnemyMob::OnStart();
  if (animator()) animator()->SetBool("holding", true);
}

void ShootingEnemy::SetRandomSuit() {
  const Uniform* sides = Factions::get().UniformOf(IsEnemy());
  const Uniform& chosen = sides ? *sides : uniform;
  if (auto* helmet = Owner().Find("helmet"); helmet && chosen.helmet)
    helmet->Get<engine::Model>()->mesh = chosen.helmet;
  // Without clothes the template's materials stay. Otherwise one material is drawn for the whole
  // soldier, so that its parts match.
  if (chosen.clothes.empty()) return;
  const auto clothes = Common::Utils::Misc::Random(chosen.clothes);
  for (auto* model : Owner().GetAllInChildren<engine::Model>())
    for (auto& material : model->materials) material = clothes;
}

// A soldier without a "Muzzle" child shoots from its own position.
engine::Object& ShootingEnemy::Muzzle() const {
  engine::Object* muzzle = Owner().Find("Muzzle");
  return muzzle ? *muzzle : Owner();
}

// Shooting

bool ShootingEnemy::Reaches(const engine::Object& target) const {
  if (!EnemyMob::Reaches(target)) return false;
  const vec3 direction = MiddleOf(target) - Middle();
  const auto first =
      engine::Physics::Ray(Middle(), direction, glm::length(direction),
                           {engine::Layer::Everything, engine::Triggers::Ignored, &Owner()});
  // The way is free if the ray hits nothing, the target or a part of it. Another victim in front
  // is fine as well, since the shot then hits an enemy anyway.
  return !first || first->object == &target || first->object->IsInside(target) ||
         Victims()(*first->object);
}

void ShootingEnemy::Attack(const engine::Object* target) {
  // The soldier still turns towards the target for this many seconds after the shot.
  constexpr float RecoverTime = 0.3f;
  // A null target means a grenade. ThrowGrenadeNode attacks this way, and DealHit reads the flag
  // later.
  isThrowing_ = !target;
  // This point serves for a grenade; a shot replaces it with the middle of its target.
  if (const Player* player = Player::get()) aimsAt_ = player->Owner().Position();
  if (target) aimsAt_ = MiddleOf(*target);
  turnsToAimUntil_ = engine::Clock::Time() + WIND_UP + RecoverTime;
  EnemyMob::Attack(target);
}

void ShootingEnemy::OnPhysicsStep() {
  constexpr float TurnSpeed = 500;  // degrees a second by which the soldier turns to the target
  EnemyMob::OnPhysicsStep();
  const vec3 direction = Horizontal(aimsAt_ - groundPosition());
  // A target straight above or below gives no direction to turn to.
  if (engine::Clock::Time() > turnsToAimUntil_ || glm::length(direction) < 0.1f) return;
  // A physics step of 0.02 seconds allows 10 degrees, so a half turn takes 18 steps.
  Owner().SetRotation(engine::RotateTowards(Owner().Rotation(),
                                            engine::LookRotation(engine::Normalized(direction)),
                                            TurnSpeed * engine::Clock::PhysicsDelta()));
}

void ShootingEnemy::DealHit(const engine::Object* target) {
  if (isThrowing_) return ThrowGrenade();
  // The target may have vanished or taken cover since Attack, so it is checked again.
  if (!target || !Reaches(*target)) return;
  // The soldier takes aim a moment before the shot. If the target moves meanwhile, the aim follows
  // only this fraction of the movement.
  constexpr float FollowFraction = 0.6f;
  // If the target has moved 2 units since Attack, the aim moves 1.2, and the shot goes 0.8 units
  // behind it.
  const vec3 at = glm::mix(aimsAt_, MiddleOf(*target), FollowFraction);
  gun.Shoot(Muzzle(), at - Muzzle().Position(), Victims(), &Owner());
}

// Grenades

bool ShootingEnemy::ThrowsGrenade() const {
  // The soldier only throws a grenade if the player is between MinDistance and MaxDistance units
  // away.
  constexpr float MinDistance = 5, MaxDistance = 13;
  // A recruit gets no prey here, so it never throws grenades.
  const Player* player = IsEnemy() ? FindPrey() : nullptr;
  if (!player || !grenadeTemplate || grenadesCount <= 0 || engine::Clock::Time() < nextGrenadeTime_)
    return false;
  const vec3 there = player->Owner().Position();
  const float distance = glm::distance(there, Middle());
  // Land must be in between, because a player in the open can be shot at instead.
  return distance > MinDistance && distance < MaxDistance && Combat::IsLandBetween(Middle(), there);
}

void ShootingEnemy::ThrowGrenade() {
  constexpr float ThrowAngle = 45;  // degrees above the horizon, to get over a wall
  const Player* player = FindPrey();
  if (!player || !grenadeTemplate) return;
  --grenadesCount;
  nextGrenadeTime_ = engine::Clock::Time() + afterGrenadeCooldown;
  const vec3 from = Middle() + 0.5f * engine::Up + 0.3f * Owner().Forward();
  auto* grenade = Combat::Spawn(*grenadeTemplate, from).Get<Grenade>();
  if (!grenade) return;
  grenade->isFriendly = false;
  // At 45 degrees the range on level ground is the squared speed divided by gravity. For 10 units
  // and a gravity of -10, the speed is the root of 100, which is 10. The formula holds for this
  // angle only, so it must change along with ThrowAngle.
  const vec3 toPlayer = Horizontal(player->Feet() - from);
  // The speed at which a grenade thrown at 45 degrees lands at the player's feet
  const float speed = std::sqrt(glm::length(toPlayer) * -engine::Physics::Gravity().y);
  const vec3 up = std::sin(glm::radians(ThrowAngle)) * engine::Up;
  grenade->Throw(from,
                 speed * (up + std::cos(glm::radians(ThrowAngle)) * engine::Normalized(toPlayer)),
                 &Owner());
}

// Behaviour

NodePtr ShootingEnemy::ConstructAttackPlayer() {
  struct ThrowGrenadeNode : OccasionalNode {
    explicit ThrowGrenadeNode(ShootingEnemy& soldier) : OccasionalNode(soldier, 0.5f) {}
    bool Check() override {
      auto& soldier = static_cast<ShootingEnemy&>(mob);
      const bool throws = soldier.ThrowsGrenade();
      if (throws) soldier.Attack(nullptr);
      return throws;
    }
  };
  auto shoot = EnemyMob::ConstructAttackPlayer();
  // The first grenade has to wait for the cooldown, too.
  nextGrenadeTime_ = engine::Clock::Time() + afterGrenadeCooldown;
  // The order matters: a grenade is considered only when shooting fails.
  return Make<SelectorNode>(std::move(shoot), Make<ThrowGrenadeNode>(*this));
}

NodePtr ShootingEnemy::ConstructRunToEnemy() {
  constexpr float TooNear = 4;  // units from the player, where he could hardly aim at the soldier
  // The first node sets the destination that the second one walks to, so they can't trade places.
  return Make<SequenceNode>(Make<RunToPlayerNode>(*this, TooNear),
                            Make<GoToDestinationNode>(*this, runSpeed, false));
}

void ShootingEnemy::Die() {
  if (engine::Object* held = Owner().Find("gun")) held->SetActive(false);
  if (engine::Object* flag = Owner().Find("white flag")) flag->SetActive(true);
  // Stops a beaten soldier from turning towards its last target.
  turnsToAimUntil_ = 0;
  EnemyMob::Die();
}

// Recruits

void Soldier::Remember(Common::Model::Settings& record) const {
  record.SetFloat(Hp, Owner().Get<Health>()->hp());
}
void Soldier::Recall(const Common::Model::Settings& record) {
  auto& health = *Owner().Get<Health>();
  health.SetHp(record.GetFloat(Hp, health.hp()));
}

Combat::Victims Soldier::EnemySpottedCondition() const {
  return [](const engine::Object& object) {
    // Recruits are ShootingEnemies as well, so the class alone wouldn't keep them from shooting at
    // each other. The search through the parents also accepts a part of a soldier or machine.
    return Combat::IsEnemy(object) &&
           (object.GetInParents<ShootingEnemy>() || object.GetInParents<EnemyMachine>());
  };
}

bool Soldier::Reaches(const engine::Object& target) const {
  // The soldier doesn't shoot if the shot would pass within this many units of the player.
  constexpr float MinDistance = 1;
  const Player* player = Player::get();
  if (!player) return false;
  const vec3 shot = MiddleOf(target) - Middle(), toPlayer = player->Owner().Position() - Middle();
  // Finds the point of the shot that is nearest to the player, as a fraction of its length. With a
  // shot of 10 units and the player 4 along it and 0.5 aside, it is 40 / 100 = 0.4, and the
  // distance of 0.5 forbids the shot. The clamp keeps the point between soldier and target, so a
  // player well beyond the target doesn't matter. The lower bound avoids a division by zero.
  const float fraction =
      engine::Clamp01(glm::dot(toPlayer, shot) / std::max(glm::dot(shot, shot), 1e-3f));
  return glm::distance(toPlayer, fraction * shot) > MinDistance && ShootingEnemy::Reaches(target);
}

NodePtr Soldier::ConstructRunToEnemy() {
  // The nodes are tried in order, so the recruit looks for a new place only if it neither has to
  // catch up nor stands beside the player already.
  return Make<SelectorNode>(
      Make<CatchUpNode>(*this), Make<StandsBesidePlayerNode>(*this),
      Make<SequenceNode>(Make<WaitNode>(0.2f, 1.0f), Make<SetDestinationBesidePlayer>(*this),
                         Make<GoToDestinationNode>(*this, runSpeed)));
}

bool Soldier::TryToSpawnAgain() {
  const Player* player = Player::get();
  // Without a player there is no place to bring the recruit to.
  if (!player) return false;
  BringToPlayer(*this, *player);
  return true;
}
