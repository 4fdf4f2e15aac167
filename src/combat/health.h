// The hit points of everything that lives or can break. All damage goes through Health.
//
//   if (auto* health = hit.object->GetInParents<Health>()) health->OnHit(2, direction);
#pragma once

#include <functional>

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/graphics/renderer.h"

/// The interface of a component that moves its object by itself and still takes knockback. Rigid
/// bodies don't need it.
struct Pushable {
  virtual ~Pushable() = default;
  virtual void Push(engine::vec3 speed) = 0;  // adds knockback velocity, in units per second
};

/// What dealt a hit. The game-over screen names it.
enum class DamageCause { Attack, Hunger, Crash, Sinking };

class Health : public engine::Component {
 public:
  /// The base horizontal impulse of a hit on a rigid body; knockback factors multiply it.
  static constexpr float HIT_FORCE_MULTIPLIER = 10;
  /// The base horizontal speed that a hit gives the player, in units per second.
  static constexpr float PLAYER_HIT_FORCE_MULTIPLIER = 2;

  float maxHp = 5;
  bool invulnerability = false;  // blocks damage, but not the knockback, flash and events
  float knockbackScale = 1;      // multiplies the horizontal push of every hit
  DESCRIBE(Health, engine::Component, maxHp, invulnerability, knockbackScale)

  float hp() const { return hp_; }
  /// Sets the hit points, up to maxHp. A decrease counts as damage, so Armor and invulnerability
  /// apply. It never calls onDieAction; only OnHit does.
  void SetHp(float value);
  bool IsDead() const { return hp_ <= 0; }

  /// Deals damage with knockback and a red flash; negative damage heals. `direction` points from
  /// the attacker to the victim, and may be zero.
  void OnHit(float damage, engine::vec3 direction = {}, float knockback = 1,
             DamageCause cause = DamageCause::Attack);
  DamageCause lastCause() const { return lastCause_; }

  engine::Event<> onHpChangeAction;         // raised after every SetHp and every hit
  engine::Event<engine::vec3> onHitAction;  // raised on every hit, with its direction
  /// Called once, at the fatal hit, and then cleared. Set it again after reviving the object.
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
    engine::Ref<engine::Model> model;
    std::vector<std::shared_ptr<engine::Material>> originals, reddened;
  };
  std::vector<Flashing> flashing_;
  /// The material copies that are flashing, each with its normal colour.
  std::vector<std::pair<std::shared_ptr<engine::Material>, engine::Color>> reddened_;
};

/// Absorbs damage for the Health on the same object, and removes itself when it is used up.
class Armor : public engine::Component {
 public:
  DESCRIBE(Armor, engine::Component)

  float maxValue = 0, value = 0;
  void Init(float points) { maxValue = value = points; }
  void OnFrame() override {
    if (value <= 0) engine::Destroy(this);
  }
};
