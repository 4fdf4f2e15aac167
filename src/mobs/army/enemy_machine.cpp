#include "mobs/army/enemy_machine.h"

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/sound/sound_source.h"
#include "mobs/nodes.h"

using namespace Common::BehaviourTrees;

void EnemyMachine::OnFrame() {
  constexpr float Reach = 55, Loudest = 0.7f;
  EnemyMob::OnFrame();
  auto* hum = Owner().Get<engine::SoundSource>();
  const auto* camera = CameraHandle::Main();
  if (!hum || !camera) return;
  const float away = glm::distance(camera->Owner().Position(), Owner().Position());
  const float near = engine::Clamp01(1 - away / Reach);
  hum->volume = engine::Clock::Delta() > 0 ? Loudest * near * near : 0;
}

void EnemyMachine::Die() {
  StopRoutines();
  if (engine::Object* crew = Owner().Find("crew")) {
    if (puff) Combat::Appear(*puff, crew->Position());
    crew->SetActive(false);
  }
  StartRoutine(SmokeAndGo());
}

engine::Routine EnemyMachine::SmokeAndGo() {
  const double end = engine::Clock::Time() + fallsFor;
  while (engine::Clock::Time() < end && !HasCrashed()) co_await engine::NextFrame();
  EnemyMob::Die();
}

// With a turret

void TurretEnemy::OnStart() {
  turret_ = Owner().Get<Turret>();
  EnemyMachine::OnStart();
}

NodePtr TurretEnemy::ConstructAttackPlayer() {
  struct AimNode : MobNode {
    using MobNode::MobNode;
    void Update() override { Answer(static_cast<TurretEnemy&>(mob).Aim()); }
  };
  return Make<AimNode>(*this);
}

bool TurretEnemy::Aim() {
  constexpr float Interval = 0.25f;
  const double now = engine::Clock::Time();
  if (now > looksAgain_) {
    looksAgain_ = now + Interval;
    target_ = FindTarget();
  }
  if (!target_ || !turret_) return false;
  const engine::vec3 at = MiddleOf(*target_);
  turret_->AimAt(at, engine::Clock::PhysicsDelta());
  if (turret_->IsAimedAt(at)) turret_->Shoot(Victims(), &Owner());
  return true;
}

namespace {
/// An emplacement: never moves.
class StationaryEnemy : public TurretEnemy {
 public:
  DESCRIBE(StationaryEnemy, TurretEnemy)

 protected:
  Top ConstructTopParallelNode() override {
    auto top = Mob::ConstructTopParallelNode();
    top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), ConstructAttackPlayer()));
    return top;
  }
};
REGISTER_COMPONENT(StationaryEnemy)
}  // namespace
