#include "mobs/army/enemy_machine.h"

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/sound/sound_source.h"
#include "mobs/army/side_colours.h"
#include "mobs/nodes.h"
#include "player/player.h"

using namespace Common::BehaviourTrees;

void EnemyMachine::OnStart() {
  PaintForSide(Owner(), IsEnemy());
  EnemyMob::OnStart();
}

void EnemyMachine::OnFrame() {
  // The machine's hum can be heard up to SoundRange units away. Right beside the machine, its
  // volume is MaxVolume.
  constexpr float SoundRange = 55, MaxVolume = 0.7f;
  EnemyMob::OnFrame();
  auto* hum = Owner().Get<engine::SoundSource>();
  const auto* camera = CameraHandle::Main();
  if (!hum || !camera) return;
  const float distance = glm::distance(camera->Owner().Position(), Owner().Position());
  const float near = engine::Clamp01(1 - distance / SoundRange);
  hum->volume = engine::Clock::Delta() > 0 ? MaxVolume * near * near : 0;
}

void EnemyMachine::Die() {
  StopRoutines();
  if (engine::Object* crew = Owner().Find("crew")) {
    if (puff) Combat::Spawn(*puff, crew->Position());
    crew->SetActive(false);
  }
  StartRoutine(SmokeAndGo());
}

engine::Routine EnemyMachine::SmokeAndGo() {
  const double end = engine::Clock::Time() + fallsFor;
  while (engine::Clock::Time() < end && !HasCrashed()) co_await engine::NextFrame();
  EnemyMob::Die();
}

// Machines with a turret

void TurretEnemy::OnStart() {
  turret_ = Owner().Get<Turret>();
  allowDamagingVehicles = true;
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
  if (now > nextSearchTime_) {
    nextSearchTime_ = now + Interval;
    target_ = FindTarget();
  }
  if (!target_ || !turret_) return false;
  const engine::vec3 at = MiddleOf(*target_);
  turret_->AimAt(at, engine::Clock::PhysicsDelta());
  if (turret_->IsAimedAt(at)) turret_->Shoot(Victims(), &Owner());
  return true;
}

namespace {
/// A gun emplacement. It stays where it is while it has targets. After some time without a target,
/// for example behind a hill, it is moved to a position out of the player's view from which it can
/// shoot at the player.
class StationaryEnemy : public TurretEnemy {
 public:
  DESCRIBE(StationaryEnemy, TurretEnemy)

  void OnStart() override {
    TurretEnemy::OnStart();
    idleSince_ = engine::Clock::Time();
  }

 protected:
  float GetDistanceMultiplier(const engine::Object&) const override { return 1; }

  bool Aim() override {
    // After IdleTimeout seconds without a target, the gun is moved if possible. If it still has no
    // target, that is repeated every RetryTime seconds.
    constexpr double IdleTimeout = 15, RetryTime = 0.5;
    const double now = engine::Clock::Time();
    if (TurretEnemy::Aim()) {
      idleSince_ = now;
      return true;
    }
    if (now - idleSince_ < IdleTimeout) return false;
    idleSince_ += RetryTime;
    if (const Player* prey = FindPrey(); prey && !Combat::IsSeen(groundPosition())) MoveNear(*prey);
    return false;
  }

  Top ConstructTopParallelNode() override {
    auto top = Mob::ConstructTopParallelNode();
    top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), ConstructAttackPlayer()));
    return top;
  }

 private:
  void MoveNear(const Player& prey) {
    constexpr int Tries = 8;
    // The gun is never moved closer to the player than this many units.
    constexpr float MinDistance = 12;
    for (int i = 0; i < Tries; ++i) {
      const auto position =
          Combat::FindUnseenPosition(prey.Feet(), engine::Random::Range(0.0f, 360.0f),
                                     engine::Random::Range(MinDistance, 0.9f * attackRange),
                                     {.width = Width(), .height = Height()});
      const engine::vec3 middle = engine::Up * (Height() / 2);
      if (!position || Combat::IsLandBetween(*position + middle, MiddleOf(prey.Owner()))) continue;
      return Owner().SetPosition(*position);
    }
  }

  double idleSince_ = 0;
};
REGISTER_COMPONENT(StationaryEnemy)
}  // namespace
