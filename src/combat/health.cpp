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

void Health::Push(vec3 way, float strength) const {
  constexpr float MobMultiplier = 4, Upwards = 2;
  auto push = [&](float multiplier) {
    const vec3 along = way * multiplier * knockbackScale;
    return strength * vec3(along.x, Upwards, along.z);
  };
  if (auto* player = Owner().Get<Player>()) {
    if (way != vec3(0)) player->Push(push(PLAYER_HIT_FORCE_MULTIPLIER));  // hunger doesn't push
  } else if (auto* creature = Owner().Get<Pushable>()) {
    creature->Push(push(MobMultiplier));
  } else if (auto* body = Owner().Get<engine::Body>()) {
    body->AddForce(push(HIT_FORCE_MULTIPLIER), engine::ForceMode::Impulse);
  }
}

/// Its parts get other materials for a moment, so that nobody who shares theirs flashes with it.
engine::Routine Health::Flash() {
  constexpr float Stays = 0.1f, Fades = 0.2f;
  constexpr engine::Color White{1, 1, 1, 1}, Red{1, 0.35f, 0.3f, 1};
  std::map<const engine::Material*, std::shared_ptr<engine::Material>> reddened;
  for (auto* part : Owner().GetAllInChildren<engine::Model>()) {
    if (!part->mesh) continue;
    std::vector<std::shared_ptr<engine::Material>> mine;
    for (int i = 0; i < std::ssize(part->mesh->triangles); ++i) {
      const engine::Material& usual = part->MaterialOf(i);
      auto& copy = reddened[&usual];
      if (!copy) copy = std::make_shared<engine::Material>(usual);
      mine.push_back(copy);
    }
    flashing_.push_back({*part, std::exchange(part->materials, mine), mine});
  }
  for (const auto& [usual, copy] : reddened) reddened_.emplace_back(copy, copy->color);
  for (float passed = 0; passed < Stays + Fades; passed += engine::Clock::Delta()) {
    const float fading = engine::Clamp01((passed - Stays) / Fades);
    for (auto& [copy, color] : reddened_) copy->color = color * engine::Lerp(Red, White, fading);
    co_await engine::NextFrame();
  }
  EndFlash();
}

/// Whoever changed his clothes meanwhile keeps the new ones, and what else wears the same by now
/// doesn't stay red.
void Health::EndFlash() {
  for (auto& [part, usual, reddened] : flashing_)
    if (part && part->materials == reddened) part->materials = std::move(usual);
  for (auto& [copy, color] : reddened_) copy->color = color;
  flashing_.clear();
  reddened_.clear();
}
