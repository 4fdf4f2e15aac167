#include "mobs/army/enemy_machine.h"

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/sound/sound_source.h"
#include "mobs/nodes.h"
#include "ports/factions.h"

using namespace Common::BehaviourTrees;

namespace {
std::shared_ptr<engine::Mesh> Painted(const engine::Mesh& mesh, const Paint& paint) {
  auto copy = std::make_shared<engine::Mesh>(mesh);
  for (engine::Vertex& vertex : copy->vertices) {
    const auto known = std::ranges::find_if(
        paint.colours, [&](const auto& one) { return engine::PackedColor(one.of) == vertex.color; });
    if (known != paint.colours.end()) vertex.color = known->becomes;
  }
  copy->Changed();
  if (mesh.far) copy->far = Painted(*mesh.far, paint);
  return copy;
}

/// All that are painted alike share it.
std::shared_ptr<engine::Mesh> InItsColours(const engine::Mesh& mesh, const Paint& paint) {
  const std::string path = engine::Join(mesh.path, " in ", paint.path);
  auto painted = engine::Resources::Cached(typeid(engine::Mesh), path);
  if (!painted) engine::Resources::Keep(typeid(engine::Mesh), path, painted = Painted(mesh, paint));
  return std::static_pointer_cast<engine::Mesh>(painted);
}
}  // namespace

void EnemyMachine::OnStart() {
  if (const Uniform* side = Factions::get().UniformOf(IsEnemy()); side && side->paint)
    for (auto* part : Owner().GetAllInChildren<engine::Model>())
      if (part->mesh) part->mesh = InItsColours(*part->mesh, *side->paint);
  EnemyMob::OnStart();
}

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
