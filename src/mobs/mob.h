// Every creature: animals, people, monsters. What it does stands in a tree of decisions
// (tree/behaviour_tree.h), where it goes in its MobNavigator.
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

/// Its object is turned to where it looks, and has its place between its feet. With a kinematic
/// Body it moves among the cells of the land, which costs a tenth of what a rigid body does; with
/// any other Body the physics moves it.
class Mob : public engine::Component, public QuestCreature, public Pushable {
 public:
  /// Whoever is lower fell out of the world.
  static constexpr float DISPOSE_BELOW_Y = -64;

  /// How the head turns.
  struct LookConfig {
    bool hasHead = true, looksAtPlayer = false;
    engine::Ref<engine::Object> headTransform;  // by itself the part named "head"
    float lookingSpeed = 5;
    float minDotToLook = 0.1f;  // it never looks behind itself
    DESCRIBE(LookConfig, void, hasHead, looksAtPlayer, headTransform, lookingSpeed, minDotToLook)
  };
  LookConfig lookConfig;
  std::shared_ptr<engine::Sprite> mobSprite;            // in lists and quests
  float jumpPower = 5;                                  // units a second, upwards
  std::shared_ptr<engine::Template> particlesTemplate;  // of its death
  float particlesScale = 1;
  float fallsFor = 0.7f;  // seconds, if its figure shows how
  DESCRIBE(Mob, engine::Component, lookConfig, mobSprite, jumpPower, particlesTemplate,
           particlesScale, fallsFor)

  /// As quests, pets and lists call its kind: the name of its template.
  const std::string& KindName() const override { return Owner().TemplateName(); }
  /// Between its feet.
  engine::vec3 groundPosition() const { return Owner().Position(); }
  /// How wide and how high it is.
  float Width() const;
  float Height() const;
  /// The space that it needs among the blocks.
  Dunmarl::Standing::Body Room() const { return {.width = Width(), .height = Height()}; }
  /// Lets a newly spawned mob grow from a third of `scale` to all of it within a moment.
  void GrowTo(float scale);
  /// Ends GrowTo at once, at the full size. Call it before the mob's scale is stored.
  void FinishGrowing();

  engine::Body* body() const { return body_; }
  MobNavigator* navigator() const { return navigator_; }
  engine::Animator* animator() const { return animator_; }

  // How it moves
  engine::vec3 Velocity() const;
  void SetVelocity(engine::vec3 velocity);
  void Push(engine::vec3 speed) override;
  bool useGravity = true;
  /// It stands on something.
  bool grounded() const { return grounded_; }
  /// In the water, where it floats.
  bool swims() const { return surface_.has_value(); }

  /// Where it belongs: it never wanders far from there. None for who goes with the player.
  std::optional<engine::vec3> home;

  /// Decides anew from now on; all waits begin again. May be called out of the tree itself.
  void ReconstructBehaviourTree() { topNode_ = ConstructTopParallelNode(); }
  /// Goes on with what it does for some seconds, without a thought.
  void DisableBehaviourTree(float seconds) { behaviourTreeDisableTimer_ = seconds; }

  /// The head turns to that point of the world.
  virtual void LookAt(engine::vec3 point) { lookAtTarget_ = point; }
  engine::vec3 HeadPosition() const;
  void ResetLook();

  /// It is dead: lets its loot fall, and goes in a cloud of dust.
  virtual void Die();
  /// Goes in a cloud of dust, and leaves nothing.
  void Vanish();
  /// Takes it out of the world, alive: nothing falls out.
  virtual void Despawn() { engine::Destroy(&Owner()); }
  /// Else it goes with the player.
  virtual bool LeavesWithItsLand() const { return !IsTamed(); }

  void OnCreated() override;
  void OnStart() override;
  void OnPhysicsStep() override;
  void OnFrame() override;
  void OnLateFrame() override;

 protected:
  using Top = std::unique_ptr<Common::BehaviourTrees::CompositeNode>;
  /// The root. Families add what they do to what all creatures do: look around, and die.
  virtual Top ConstructTopParallelNode();
  virtual Common::BehaviourTrees::NodePtr ConstructDieBehaviour();
  /// It fell out of the world. True if it found a way back.
  virtual bool TryToSpawnAgain() { return false; }

 private:
  void Move();
  static std::optional<float> SurfaceAbove(engine::vec3 feet);
  engine::Routine VanishIn(float seconds);
  engine::Routine Grow();

  std::shared_ptr<Common::BehaviourTrees::Node> topNode_;
  float behaviourTreeDisableTimer_ = 0;
  engine::vec3 lookAtTarget_{0};
  engine::quat headTurn_ = engine::NoTurn;  // from straight ahead
  engine::quat headRest_ = engine::NoTurn, headShown_ = engine::NoTurn;
  engine::vec3 velocity_{0};
  bool grounded_ = false;
  std::optional<float> surface_;
  float pushed_ = 0;  // seconds in which its own feet count for nothing
  int steps_ = 0;
  std::optional<float> growsTo_;  // the final scale; none once it has been reached
  engine::Ref<engine::Body> body_;
  engine::Ref<engine::BoxCollider> box_;
  engine::Ref<MobNavigator> navigator_;
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::Renderer> anyRenderer_;
};
