#include "mobs/mob.h"

#include "combat/loot.h"
#include "common/scene/timed.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "mobs/mob_navigator.h"
#include "mobs/nodes.h"
#include "voxel/core/standing.h"

using namespace Common::BehaviourTrees;
using engine::vec3;
namespace Standing = Dunmarl::Standing;

REGISTER_COMPONENT(Mob)

void Mob::OnCreated() {
  body_ = Owner().Get<engine::Body>();
  box_ = Owner().Get<engine::BoxCollider>();
  navigator_ = Owner().Get<MobNavigator>();
  animator_ = Owner().GetInChildren<engine::Animator>();
  anyRenderer_ = Owner().GetInChildren<engine::Renderer>();
  if (!lookConfig.headTransform) lookConfig.headTransform = Owner().Find("head");
  // The random start keeps a herd from checking for water and ground in the same physics step.
  steps_ = engine::Random::Range(0, 10);
}

void Mob::OnStart() {
  ReconstructBehaviourTree();
  // The random start keeps a herd from moving in step.
  if (animator_) animator_->Play("Idle", engine::Random::Range(0.0f, 1.0f));
}

float Mob::Width() const {
  return box_ ? std::min(box_->size.x, box_->size.z) * Owner().LocalScale().x : 0.6f;
}
float Mob::Height() const {
  return box_ ? (box_->center.y + box_->size.y / 2) * Owner().LocalScale().y : 1;
}

void Mob::GrowTo(float scale) {
  growsTo_ = scale;
  StartRoutine(Grow());
}

engine::Routine Mob::Grow() {
  constexpr float Duration = 0.3f;  // seconds that the mob takes to grow
  // A small mob that walked off could enter a gap that it no longer fits into once it is grown.
  DisableBehaviourTree(Duration + 0.1f);
  for (float elapsed = 0; growsTo_ && elapsed < Duration; elapsed += engine::Clock::Delta()) {
    Owner().SetLocalScale(vec3(*growsTo_ * std::lerp(0.3f, 1.0f, elapsed / Duration)));
    co_await engine::NextFrame();
  }
  FinishGrowing();
}

void Mob::FinishGrowing() {
  if (const auto scale = std::exchange(growsTo_, std::nullopt)) Owner().SetLocalScale(vec3(*scale));
}

// Motion

vec3 Mob::Velocity() const { return body_ && !body_->kinematic ? body_->Velocity() : velocity_; }

void Mob::SetVelocity(vec3 velocity) {
  if (body_ && !body_->kinematic) return body_->SetVelocity(velocity);
  if (knockbackLeft_ > 0) return;
  velocity_ = velocity;
}

void Mob::Push(vec3 speed) {
  constexpr float KnockbackTime = 0.35f;  // seconds after which the mob stops sliding from a push
  if (body_ && !body_->kinematic) return body_->AddForce(speed, engine::ForceMode::VelocityChange);
  if (!useGravity) speed.y = 0;  // a mob without gravity would never come down again
  velocity_ += speed;
  knockbackLeft_ = KnockbackTime;
}

void Mob::Move() {
  constexpr int StepsPerCheck = 10;  // physics steps between checks for water and ground
  if (!body_ || !body_->kinematic) return;
  const bool checks = ++steps_ % StepsPerCheck == 0;
  if (!checks && grounded_ && velocity_ == vec3(0)) return;

  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 here = Owner().Position();
  if (!useGravity)
    waterSurface_.reset();
  else if (checks)
    waterSurface_ = SurfaceAbove(here);
  if (knockbackLeft_ > 0 && (knockbackLeft_ -= seconds) <= 0) velocity_ = {0, velocity_.y, 0};
  constexpr float Draught = 0.45f;   // the fraction of a floating mob's height that is under water
  constexpr float JumpSpeed = 2.5f;  // units a second; a faster mob is jumping out of the water
  if (waterSurface_ && velocity_.y < JumpSpeed)
    velocity_.y = std::clamp((*waterSurface_ - Draught * Height() - here.y) * 4, -2.0f, 2.0f);
  else if (useGravity)
    velocity_.y += engine::Physics::Gravity().y * seconds;

  const Standing::Moved moved = Standing::Move(here, velocity_ * seconds, Room());
  grounded_ = moved.grounded;
  if (grounded_ || moved.feet.y == here.y) velocity_.y = 0;
  if (moved.feet != here) body_->MovePosition(moved.feet);
}

/// Returns the height of the surface of the water that the feet are in, or none.
std::optional<float> Mob::SurfaceAbove(vec3 feet) {
  constexpr int MaxDepth = 4;  // cells from the feet upwards that are searched
  std::optional<float> surface;
  for (int cell = 0; cell < MaxDepth; ++cell) {
    const vec3 position = feet + engine::Up * (0.2f + float(cell));
    if (Standing::At(position) != Standing::Matter::Water) break;
    surface = std::round(position.y) + 0.5f;
  }
  return surface;
}

void Mob::OnPhysicsStep() {
  if (behaviourTreeDisableTimer_ > 0) {
    behaviourTreeDisableTimer_ -= engine::Clock::PhysicsDelta();
  } else if (const auto tree = topNode_) {
    // `tree` keeps the behaviour tree alive even if one of its nodes replaces topNode_.
    tree->Update();
  }
  Move();
  if (Owner().Position().y < DISPOSE_BELOW_Y && !TryToSpawnAgain()) Despawn();
}

// The head

/// Undoes the last frame's turn of the head before the animator runs, so that the turns don't add
/// up.
void Mob::OnFrame() {
  engine::Object* head = lookConfig.headTransform;
  if (head && head->LocalRotation() == headShown_) head->SetLocalRotation(headAnimated_);
}

/// Turns the head towards the point that the mob looks at, on top of the animation.
void Mob::OnLateFrame() {
  engine::Object* head = lookConfig.headTransform;
  if (!lookConfig.hasHead || !head || !anyRenderer_ || !anyRenderer_->InView()) return;
  vec3 direction =
      engine::Normalized(Owner().ToLocal(lookAtTarget_) - Owner().ToLocal(head->Position()));
  if (direction.z > lookConfig.minDotToLook) {
    direction.y = std::clamp(direction.y, -0.5f, 0.5f);
    const float fraction = engine::Clamp01(lookConfig.lookingSpeed * engine::Clock::Delta());
    headTurn_ = glm::normalize(glm::lerp(headTurn_, engine::LookRotation(direction), fraction));
  }
  headAnimated_ = head->LocalRotation();
  // While the animation bends the head, as for grazing, the turn is left out.
  const float upright = glm::dot(head->Forward(), Owner().Forward());
  const engine::quat turn =
      glm::lerp(engine::NoTurn, headTurn_, engine::Clamp01(upright * 2.5f - 1.3f));
  head->SetLocalRotation(headAnimated_ * turn);
  headShown_ = head->LocalRotation();  // normalized again, so that the comparison above holds
}

vec3 Mob::HeadPosition() const {
  if (const engine::Object* head = lookConfig.headTransform) return head->Position();
  return Owner().Position() + engine::Up * Height();
}

void Mob::ResetLook() {
  headTurn_ = engine::NoTurn;
  lookAtTarget_ = HeadPosition() + Owner().Forward();
}

// Dying

void Mob::Die() {
  FinishGrowing();
  if (animator_) animator_->SetTrigger("die");
  if (auto* loot = Owner().Get<Loot>()) loot->DropLoot();
  StartRoutine(VanishIn(animator_ && animator_->HasParameter("die") ? fallsFor : 0));
}

engine::Routine Mob::VanishIn(float seconds) {
  co_await engine::Seconds(seconds);
  Vanish();
}

void Mob::Vanish() {
  if (particlesTemplate) {
    engine::Object& dust = engine::Instantiate(*particlesTemplate);
    dust.MoveToScene(Owner().GetScene());
    dust.SetPosition(Owner().Position() + engine::Up * (Height() / 2));
    dust.SetLocalScale(vec3(particlesScale));
    dust.GetOrAdd<Common::Behaviours::DestroyAfter>().delay = 3;
  }
  Despawn();
}

// The behaviour tree

Mob::Top Mob::ConstructTopParallelNode() {
  auto top = Make<ParallelNode>();
  if (lookConfig.hasHead && lookConfig.looksAtPlayer)
    top->Add(Make<SelectorNode>(
        Make<SequenceNode>(Make<IsPlayerCloseNode>(*this, 10.0f), Make<LookAtPlayerNode>(*this)),
        Make<LookRandomlyNode>(*this)));
  else if (lookConfig.hasHead)
    top->Add(Make<LookRandomlyNode>(*this));
  if (Owner().Get<Health>()) top->Add(ConstructDieBehaviour());
  return top;
}

/// Stops a dead mob, and calls Die once.
NodePtr Mob::ConstructDieBehaviour() {
  return Make<SequenceNode>(Make<IsDeadNode>(*this), Make<StandInPlaceNode>(*this),
                            Make<SelectorNode>(Make<HasAlreadyDiedNode>(), Make<DieNode>(*this)));
}
