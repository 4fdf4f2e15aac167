// The monsters that behave differently from a plain EnemyMob. A spider only has a navigator of its
// own.
#include "engine/graphics/renderer.h"
#include "mobs/monsters/enemy_nodes.h"
#include "mobs/monsters/monster_navigator.h"

using namespace Common::BehaviourTrees;

namespace {

/// Starts an attack on the wall that the monster stands at, at most once every two seconds.
struct AttackWallNode : OccasionalNode {
  explicit AttackWallNode(EnemyMob& enemy) : OccasionalNode(enemy, 2), enemy(enemy) {}
  bool Check() override {
    const auto* navigator = dynamic_cast<MonsterNavigator*>(enemy.navigator());
    if (!navigator || !navigator->IsAtWall()) return false;
    enemy.Attack(nullptr);
    return true;
  }
  EnemyMob& enemy;
};

/// A zombie, which knocks at walls between it and the player, so that he hears it.
class Zombie : public EnemyMob {
 public:
  bool isNiceToPlayer = false;  // the zombie only wanders and never attacks
  std::shared_ptr<engine::Sound> knockSound;
  DESCRIBE(Zombie, EnemyMob, isNiceToPlayer, knockSound)

 protected:
  NodePtr ConstructAttackPlayer() override {
    if (isNiceToPlayer) return Never();
    return Make<SelectorNode>(EnemyMob::ConstructAttackPlayer(), Make<AttackWallNode>(*this));
  }
  NodePtr ConstructRunToEnemy() override {
    return isNiceToPlayer ? Never() : EnemyMob::ConstructRunToEnemy();
  }
  void DealHit(const engine::Object* target) override {
    if (!target) Say(knockSound);
    EnemyMob::DealHit(target);
  }

 private:
  static NodePtr Never() { return Make<SelectorNode>(); }
};
REGISTER_COMPONENT(Zombie)

/// A ghost, which attacks only while the player sees it.
class Ghost : public EnemyMob {
 public:
  DESCRIBE(Ghost, EnemyMob)

 protected:
  NodePtr ConstructAttackPlayer() override {
    return Make<SequenceNode>(Make<IsMobVisibleNode>(*this), EnemyMob::ConstructAttackPlayer());
  }
};
REGISTER_COMPONENT(Ghost)

/// A digger, which blasts holes into walls between it and the player. Stone isn't destroyed.
class Digger : public EnemyMob {
 public:
  bool explodeObstacles = true;
  bool isSuicidal = false;  // its attack on a target kills it, but digging doesn't
  std::shared_ptr<engine::Template> explosion;  // replaces the usual particles
  DESCRIBE(Digger, EnemyMob, explodeObstacles, isSuicidal, explosion)

 protected:
  NodePtr ConstructAttackPlayer() override {
    auto attack = EnemyMob::ConstructAttackPlayer();
    if (!explodeObstacles) return attack;
    return Make<SelectorNode>(std::move(attack), Make<AttackWallNode>(*this));
  }

  void DealHit(const engine::Object* target) override {
    EnemyMob::DealHit(target);
    ExplodeNode blast(*this, explosion);
    blast.Update();
    const bool dies = isSuicidal && target && blast.status == Status::SUCCESS;
    if (dies) Owner().Get<Health>()->OnHit(INFINITY);
  }
};
REGISTER_COMPONENT(Digger)

}  // namespace
