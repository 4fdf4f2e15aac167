#include "combat/health.h"

#include <map>

#include "engine/bodies/body.h"
#include "engine/core/clock.h"
#include "player/player.h"

using engine::vec3;

REGISTER_COMPONENT(Health)
REGISTER_COMPONENT(Armor)

void Health::SetHp(float value) {
  if (value < hp_)
    TakeDamage(hp_ - value);
  else
    hp_ = std::min(value, maxHp);
  onHpChangeAction();
}

void Health::TakeDamage(float damage) {
  if (invulnerability) return;
  if (auto* armor = Owner().Get<Armor>()) {
    const float taken = std::min(std::max(armor->value, 0.0f), damage);
    armor->value -= taken;
    damage -= taken;
  }
  hp_ = std::max(hp_ - damage, 0.0f);
}

void Health::OnHit(float damage, vec3 direction, float knockback, DamageCause cause) {
  lastCause_ = cause;
  SetHp(hp_ - damage);
  Push(engine::Normalized(direction), knockback);
  StopRoutines();
  EndFlash();
  StartRoutine(Flash());
  onHitAction(direction);
  if (hp_ <= 0 && onDieAction) std::exchange(onDieAction, {})();
}

void Health::Push(vec3 direction, float strength) const {
  constexpr float MobMultiplier = 4, Upwards = 2;
  auto push = [&](float multiplier) {
    const vec3 horizontal = direction * multiplier * knockbackScale;
    return strength * vec3(horizontal.x, Upwards, horizontal.z);
  };
  if (auto* player = Owner().Get<Player>()) {
    // Hunger hurts the player without a direction, and doesn't push him.
    if (direction != vec3(0)) player->Push(push(PLAYER_HIT_FORCE_MULTIPLIER));
  } else if (auto* creature = Owner().Get<Pushable>()) {
    creature->Push(push(MobMultiplier));
  } else if (auto* body = Owner().Get<engine::Body>()) {
    body->AddForce(push(HIT_FORCE_MULTIPLIER), engine::ForceMode::Impulse);
  }
}

/// Makes the object red for a moment. Copies of its materials are tinted, because other objects may
/// share the originals.
engine::Routine Health::Flash() {
  constexpr float Stays = 0.1f, Fades = 0.2f;  // seconds at full red, and until it has faded
  constexpr engine::Color White{1, 1, 1, 1}, Red{1, 0.35f, 0.3f, 1};
  std::map<const engine::Material*, std::shared_ptr<engine::Material>> reddened;
  for (auto* model : Owner().GetAllInChildren<engine::Model>()) {
    if (!model->mesh) continue;
    std::vector<std::shared_ptr<engine::Material>> copies;
    for (int i = 0; i < std::ssize(model->mesh->triangles); ++i) {
      const engine::Material& original = model->MaterialOf(i);
      auto& copy = reddened[&original];
      if (!copy) copy = std::make_shared<engine::Material>(original);
      copies.push_back(copy);
    }
    flashing_.push_back({*model, std::exchange(model->materials, copies), copies});
  }
  for (const auto& [original, copy] : reddened) reddened_.emplace_back(copy, copy->color);
  for (float elapsed = 0; elapsed < Stays + Fades; elapsed += engine::Clock::Delta()) {
    const float fading = engine::Clamp01((elapsed - Stays) / Fades);
    for (auto& [copy, color] : reddened_) copy->color = color * engine::Lerp(Red, White, fading);
    co_await engine::NextFrame();
  }
  EndFlash();
}

/// Restores the original materials, but not on a model that got new ones during the flash. The
/// copies get their normal colour back, because another model may use them by now.
void Health::EndFlash() {
  for (auto& [model, originals, reddened] : flashing_)
    if (model && model->materials == reddened) model->materials = std::move(originals);
  for (auto& [copy, color] : reddened_) copy->color = color;
  flashing_.clear();
  reddened_.clear();
}
