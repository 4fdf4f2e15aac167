#include "combat/turret.h"
#include "engine/core/clock.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/nodes.h"
#include "player/player.h"

using namespace Common::BehaviourTrees;

namespace {
/// An emplacement: never moves, turns its Turret to the nearest target, and shoots once it looks
/// there. Who keeps running around it is hard to follow.
class StationaryEnemy : public EnemyMob {
 public:
  DESCRIBE(StationaryEnemy, EnemyMob)

  void OnStart() override {
    turret_ = Owner().Get<Turret>();
    EnemyMob::OnStart();
  }

 protected:
  Top ConstructTopParallelNode() override {
    auto top = Mob::ConstructTopParallelNode();
    top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), Make<AimNode>(*this)));
    return top;
  }

 private:
  struct AimNode : MobNode {
    using MobNode::MobNode;
    void Update() override { static_cast<StationaryEnemy&>(mob).Aim(); }
  };

  void Aim() {
    constexpr float Interval = 0.25f;
    const double now = engine::Clock::Time();
    if (now > looksAgain_) {
      looksAgain_ = now + Interval;
      target_ = FindTarget();
    }
    if (!target_ || !turret_) return;
    const engine::vec3 at = MiddleOf(*target_);
    turret_->AimAt(at, engine::Clock::PhysicsDelta());
    if (turret_->IsAimedAt(at)) turret_->Shoot(Victims(), &Owner());
  }

  engine::Ref<Turret> turret_;
  engine::Ref<const engine::Object> target_;
  double looksAgain_ = 0;
};
REGISTER_COMPONENT(StationaryEnemy)
}  // namespace
