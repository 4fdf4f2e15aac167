// Hit points of everything that lives or can break, and the one way to hurt it.
//
//   if (auto* health = hit.object->GetInParents<Health>()) health->OnHit(2, way);
#pragma once

#include <functional>

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/graphics/renderer.h"

/// Role of who moves by himself, and can be pushed nevertheless. Bodies are pushed without it.
struct Pushable {
  virtual ~Pushable() = default;
  virtual void Push(engine::vec3 speed) = 0;  // units a second
};

/// What dealt a hit. The game-over screen names it.
enum class DamageCause { Attack, Hunger, Crash };

class Health : public engine::Component {
 public:
  /// The horizontal impulse of a hit on a rigid body.
  static constexpr float HIT_FORCE_MULTIPLIER = 10;
  /// The horizontal speed that a hit gives the player, in units per second.
  static constexpr float PLAYER_HIT_FORCE_MULTIPLIER = 2;

  float maxHp = 5;
  bool invulnerability = false;  // still pushed, and told of hits
  float knockbackScale = 1;      // multiplies the horizontal push of every hit
  DESCRIBE(Health, engine::Component, maxHp, invulnerability, knockbackScale)

  float hp() const { return hp_; }
  /// Less counts as damage, which armour takes first.
  void SetHp(float value);
  bool IsDead() const { return hp_ <= 0; }

  /// Hurts it, or heals it if the damage is negative, pushes it along and lets it flash. The
  /// direction leads from whoever hits to this one, and may be zero.
  void OnHit(float damage, engine::vec3 direction = {}, float knockback = 1,
             DamageCause cause = DamageCause::Attack);
  DamageCause lastCause() const { return lastCause_; }

  engine::Event<> onHpChangeAction;         // somebody set them
  engine::Event<engine::vec3> onHitAction;  // with the direction
  /// Once a life: whoever revives it sets it again.
  std::function<void()> onDieAction;

  void OnCreated() override { hp_ = maxHp; }
  void OnDisabled() override { EndFlash(); }

 private:
  void TakeDamage(float damage);
  void Push(engine::vec3 direction, float strength) const;
  engine::Routine Flash();
  void EndFlash();

  float hp_ = 0;
  DamageCause lastCause_ = DamageCause::Attack;
  struct Flashing {
    engine::Ref<engine::Model> part;
    std::vector<std::shared_ptr<engine::Material>> usual, reddened;
  };
  std::vector<Flashing> flashing_;
  /// Those materials, and their usual colours.
  std::vector<std::pair<std::shared_ptr<engine::Material>, engine::Color>> reddened_;
};

/// Takes the damage for the Health beside it, and goes when it is used up.
class Armor : public engine::Component {
 public:
  DESCRIBE(Armor, engine::Component)

  float maxValue = 0, value = 0;
  void Init(float points) { maxValue = value = points; }
  void OnFrame() override {
    if (value <= 0) engine::Destroy(this);
  }
};
