// The monsters that behave differently from a plain EnemyMob. A spider only has a navigator of its
// own.
#include "engine/graphics/renderer.h"
#include "mobs/monsters/enemy_nodes.h"
#include "mobs/monsters/monster_navigator.h"

using namespace Common::BehaviourTrees;

namespace {

class Zombie : public EnemyMob {
 public:
  bool isNiceToPlayer = false;  // the zombie only wanders and never attacks
  DESCRIBE(Zombie, EnemyMob, isNiceToPlayer)

 protected:
  NodePtr ConstructAttackPlayer() override {
    return isNiceToPlayer ? Never() : EnemyMob::ConstructAttackPlayer();
  }
  NodePtr ConstructRunToEnemy() override {
    return isNiceToPlayer ? Never() : EnemyMob::ConstructRunToEnemy();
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
    return Make<SelectorNode>(std::move(attack), Make<DigNode>(*this));
  }

  void DealHit(const engine::Object* target) override {
    EnemyMob::DealHit(target);
    ExplodeNode blast(*this, explosion);
    blast.Update();
    const bool dies = isSuicidal && target && blast.status == Status::SUCCESS;
    if (dies) Owner().Get<Health>()->OnHit(INFINITY);
  }

 private:
  /// Starts an attack on the wall that the digger stands at, at most once every two seconds.
  struct DigNode : OccasionalNode {
    explicit DigNode(Digger& digger) : OccasionalNode(digger, 2), digger(digger) {}
    bool Check() override {
      const auto* navigator = dynamic_cast<MonsterNavigator*>(digger.navigator());
      if (!navigator || !navigator->IsAtWall()) return false;
      digger.Attack(nullptr);
      return true;
    }
    Digger& digger;
  };
};
REGISTER_COMPONENT(Digger)

}  // namespace
