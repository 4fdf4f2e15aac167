// The kinds of monsters, as far as they do something of their own. A spider is like any other, but
// for how it climbs.
#include "engine/graphics/renderer.h"
#include "mobs/monsters/enemy_nodes.h"
#include "mobs/monsters/monster_navigator.h"

using namespace Common::BehaviourTrees;

namespace {

class Zombie : public EnemyMob {
 public:
  bool isNiceToPlayer = false;  // only strolls about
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

/// Attacks only while it is on the screen.
class Ghost : public EnemyMob {
 public:
  DESCRIBE(Ghost, EnemyMob)

 protected:
  NodePtr ConstructAttackPlayer() override {
    return Make<SequenceNode>(Make<IsMobVisibleNode>(*this), EnemyMob::ConstructAttackPlayer());
  }
};
REGISTER_COMPONENT(Ghost)

/// Blows a hole into the wall that it stands at. Stone holds.
class Digger : public EnemyMob {
 public:
  bool explodeObstacles = true;
  bool isSuicidal = false;  // dies with the explosion after an attack on somebody
  std::shared_ptr<engine::Template> explosion;  // replaces the usual particles
  DESCRIBE(Digger, EnemyMob, explodeObstacles, isSuicidal, explosion)

 protected:
  NodePtr ConstructAttackPlayer() override {
    auto attack = EnemyMob::ConstructAttackPlayer();
    if (!explodeObstacles) return attack;
    return Make<SelectorNode>(std::move(attack), Make<DigNode>(*this));
  }

  void Blow(const engine::Object* target) override {
    EnemyMob::Blow(target);
    ExplodeNode blast(*this, explosion);
    blast.Update();
    const bool dies = isSuicidal && target && blast.status == Status::SUCCESS;
    if (dies) Owner().Get<Health>()->OnHit(INFINITY);
  }

 private:
  /// Starts an attack on the wall that the digger stands at, every two seconds at most.
  struct DigNode : OccasionalNode {
    explicit DigNode(Digger& digger) : OccasionalNode(digger, 2), digger(digger) {}
    bool Ask() override {
      const auto* feet = dynamic_cast<MonsterNavigator*>(digger.navigator());
      if (!feet || !feet->IsAtWall()) return false;
      digger.Attack(nullptr);
      return true;
    }
    Digger& digger;
  };
};
REGISTER_COMPONENT(Digger)

}  // namespace
