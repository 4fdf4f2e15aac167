// The base class of all creatures: animals, people and monsters. A behaviour tree
// (tree/behaviour_tree.h) decides what a mob does, and its MobNavigator moves it.
//
//   <object name="Sheep" template="mobs/walker"> <AnimalMob wanderSpeed="1"/> ... </object>
//
//   class BeeMob : public Mob {
//    protected:
//     Top ConstructTopParallelNode() override {
//       auto top = Mob::ConstructTopParallelNode();
//       top->Add(Make<LoopNode>(Make<WaitNode>(1.0f), Make<HumNode>(*this)));
//       return top;
//     }
//   };
#pragma once

#include <optional>

#include "combat/health.h"
#include "engine/animation/animator.h"
#include "engine/bodies/body.h"
#include "engine/bodies/colliders.h"
#include "engine/core/template.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/sprite.h"
#include "mobs/tree/behaviour_tree.h"
#include "ports/quest_creature.h"
#include "voxel/core/standing.h"

class MobNavigator;

/// A mob's origin is between its feet, and its object faces the direction in which it walks. With a
/// kinematic Body it collides with the voxel grid directly, at a tenth of the cost of a rigid body.
/// With any other Body, physics moves it.
class Mob : public engine::Component, public QuestCreature, public Pushable {
 public:
  /// A mob below this height has fallen out of the world. It is despawned unless TryToSpawnAgain
  /// puts it back.
  static constexpr float DISPOSE_BELOW_Y = -64;

  /// The settings for turning a mob's head.
  struct LookConfig {
    bool hasHead = true, looksAtPlayer = false;
    engine::Ref<engine::Object> headTransform;  // if not set, the child named "head" is used
    float lookingSpeed = 5;
    float minDotToLook = 0.1f;  // the cosine of the widest angle to which the head turns
    DESCRIBE(LookConfig, void, hasHead, looksAtPlayer, headTransform, lookingSpeed, minDotToLook)
  };
  LookConfig lookConfig;
  std::shared_ptr<engine::Sprite> mobSprite;  // the icon for lists and quests
  float jumpPower = 5;                        // the upward speed of a jump, in units a second
  /// The particle effect that plays when the mob vanishes.
  std::shared_ptr<engine::Template> particlesTemplate;
  float particlesScale = 1;
  float fallsFor = 0.7f;  // seconds from death to vanishing, if it has a death animation
  DESCRIBE(Mob, engine::Component, lookConfig, mobSprite, jumpPower, particlesTemplate,
           particlesScale, fallsFor)

  /// The name of the mob's template, such as "Sheep". Quests, pets and lists identify the kind by
  /// it.
  const std::string& KindName() const override { return Owner().TemplateName(); }
  /// The world position of the point between the mob's feet.
  engine::vec3 groundPosition() const { return Owner().Position(); }
  /// The shorter horizontal side of the mob's box collider, including its scale.
  float Width() const;
  float Height() const;
  /// The space that the mob needs, for the queries in voxel/core/standing.h.
  Dunmarl::Standing::Body Room() const { return {.width = Width(), .height = Height()}; }
  /// Lets a newly spawned mob grow from a third of `scale` to all of it within a moment.
  void GrowTo(float scale);
  /// Ends GrowTo at once, at the full size. Call it before the mob's scale is stored.
  void FinishGrowing();

  engine::Body* body() const { return body_; }
  MobNavigator* navigator() const { return navigator_; }
  engine::Animator* animator() const { return animator_; }

  // Movement
  engine::vec3 Velocity() const;
  void SetVelocity(engine::vec3 velocity);
  /// Applies knockback by adding `speed` to the velocity. A kinematic mob also ignores its
  /// navigator for a moment.
  void Push(engine::vec3 speed) override;
  bool useGravity = true;
  /// True while the mob stands on a block.
  bool grounded() const { return grounded_; }
  /// True while the mob floats in water.
  bool swims() const { return waterSurface_.has_value(); }

  /// The position that the mob stays near when it wanders. Without one it roams freely.
  std::optional<engine::vec3> home;

  /// Replaces the behaviour tree with a new one, which restarts all its timers. It is safe to call
  /// this from a node of the tree.
  void ReconstructBehaviourTree() { topNode_ = ConstructTopParallelNode(); }
  /// Pauses the behaviour tree for `seconds`; 0 resumes it. A walk that has begun continues.
  void DisableBehaviourTree(float seconds) { behaviourTreeDisableTimer_ = seconds; }

  /// Makes the head turn towards a point in world space.
  virtual void LookAt(engine::vec3 point) { lookAtTarget_ = point; }
  engine::vec3 HeadPosition() const;
  void ResetLook();

  /// Called once when the mob has died: drops its loot, plays the death animation, then calls
  /// Vanish.
  virtual void Die();
  /// Despawns the mob with its particle effect, without dropping loot.
  void Vanish();
  /// Removes the mob from the world at once, without an effect or loot.
  virtual void Despawn() { engine::Destroy(&Owner()); }
  /// True if the mob is despawned when its chunk unloads. Tamed mobs are stored instead.
  virtual bool DespawnsWithItsChunk() const { return !IsTamed(); }

  void OnCreated() override;
  void OnStart() override;
  void OnPhysicsStep() override;
  void OnFrame() override;
  void OnLateFrame() override;

 protected:
  using Top = std::unique_ptr<Common::BehaviourTrees::CompositeNode>;
  /// Builds the root of the behaviour tree. The base version looks around and dies; subclasses add
  /// their own branches to it.
  virtual Top ConstructTopParallelNode();
  virtual Common::BehaviourTrees::NodePtr ConstructDieBehaviour();
  /// Tries to put back a mob that has fallen out of the world. Returns false if it didn't, and the
  /// mob is then despawned.
  virtual bool TryToSpawnAgain() { return false; }

 private:
  void Move();
  static std::optional<float> SurfaceAbove(engine::vec3 feet);
  engine::Routine VanishIn(float seconds);
  engine::Routine Grow();

  std::shared_ptr<Common::BehaviourTrees::Node> topNode_;
  float behaviourTreeDisableTimer_ = 0;
  engine::vec3 lookAtTarget_{0};
  engine::quat headTurn_ = engine::NoTurn;  // the head's rotation away from straight ahead
  /// The head's local rotation in this frame, as the animator set it and with the headTurn_.
  engine::quat headAnimated_ = engine::NoTurn, headShown_ = engine::NoTurn;
  engine::vec3 velocity_{0};
  bool grounded_ = false;
  std::optional<float> waterSurface_;
  float knockbackLeft_ = 0;  // seconds of knockback left, during which SetVelocity is ignored
  int steps_ = 0;
  std::optional<float> growsTo_;  // the final scale while the mob is growing
  engine::Ref<engine::Body> body_;
  engine::Ref<engine::BoxCollider> box_;
  engine::Ref<MobNavigator> navigator_;
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::Renderer> anyRenderer_;
};
