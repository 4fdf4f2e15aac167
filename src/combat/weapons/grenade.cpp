/*
 * Takes a grenade from the hand to its explosion. A press starts a timer, at whose end the held
 * grenade is launched along the player's aim and one is taken from the inventory. A cooldown then
 * runs before the next one appears in the hand. The thrown grenade carries on by itself until its
 * fuse ends, it touches an enemy or it falls out of the world.
 */
#include "combat/weapons/grenade.h"

#include "combat/weapons/armed_player.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "ports/survival.h"

REGISTER_COMPONENT(Grenade)
REGISTER_COMPONENT(GrenadeController)

using engine::vec3;
using namespace Gameplay::Audio;

void Grenade::Throw(vec3 from, vec3 velocity, const engine::Object* thrower) {
  Owner().SetParent(nullptr);
  Owner().SetPosition(from);
  auto& body = Owner().GetOrAdd<engine::Body>();
  body.kinematic = false;
  body.SetVelocity(velocity);
  body.SetAngularVelocity({9, 2, 0});
  auto* collider = Owner().Get<engine::Collider>();
  // The grenade starts close to its thrower, whose own colliders would otherwise deflect it.
  if (collider && thrower)
    for (auto* other : thrower->GetAllInChildren<engine::Collider>())
      engine::Physics::IgnoreCollision(*collider, *other);
  isFlying_ = true;
}

void Grenade::OnFrame() {
  constexpr float BottomOfTheWorld = -64;
  if (!isFlying_) return;
  flyingTime_ += engine::Clock::Delta();
  if (Owner().Position().y < BottomOfTheWorld) return engine::Destroy(&Owner());
  if (flyingTime_ >= explosionTime) Explode();
}

void Grenade::OnContactBegin(const engine::Contact& contact) {
  if (isFlying_ && isFriendly && Combat::IsEnemy(contact.other.Owner())) Explode();
}

void Grenade::Explode() {
  // Cleared first, so that a further contact or frame can't set off a second explosion.
  isFlying_ = false;
  explosion.ExplodeArea(Owner().Position(), isFriendly ? Combat::IsEnemy : Combat::IsPlayer);
  engine::Destroy(&Owner());
}

int GrenadeController::CraftableId() const {
  const auto* recipe = CraftingCatalogue::get().GetWeaponById(id);
  return recipe ? recipe->id : -1;
}

// A `max` of 0 keeps the attack button from shading spent ammo.
Weapon::Ammo GrenadeController::ammo() const {
  const int left = PlayerData::get().playerItems.GetCraftableCount(CraftableId());
  return {.left = std::max(left, 0), .max = 0};
}

void GrenadeController::TakeNext() {
  grenade_ =
      ammo().left > 0 ? engine::Instantiate(*grenadeTemplate, &Owner()).Get<Grenade>() : nullptr;
}

void GrenadeController::OnPress() {
  if (throwTimer_ > 0 || throwCooldown_ > 0 || !grenade_) return;
  throwTimer_ = throwTime;
  Kick(0.3f);
  SetAnimationTrigger("shot");
  MixersManager::Play(unlockSound);
}

void GrenadeController::OnFrame() {
  Weapon::OnFrame();
  const float seconds = engine::Clock::Delta();
  // The cooldown runs before the throw, so one that ThrowIt starts in this frame loses no time
  // until the next frame.
  if (throwCooldown_ > 0 && (throwCooldown_ -= seconds) <= 0) TakeNext();
  if (throwTimer_ > 0 && (throwTimer_ -= seconds) <= 0) ThrowIt();
}

void GrenadeController::ThrowIt() {
  constexpr float Upwards = 0.25f;  // added to the direction, so that the grenade flies in an arc
  if (!grenade_) return;
  const Aim aim = Aim::OfPlayer();
  // The sum isn't normalized: a level aim with a throwPower of 10 gives a speed of about 10.3.
  grenade_->Throw(aim.from, (aim.direction + engine::Up * Upwards) * throwPower, Aim::Shooter());
  grenade_ = nullptr;
  PlayerData::get().playerItems.AddCraftable(CraftableId(), -1);
  Survival::get().OnItemUsedUp(CraftableId());
  throwCooldown_ = nextThrowCooldown;
  SetAnimationTrigger("reload");
  MixersManager::Play(throwSound);
  // The count is already reduced here, so throwing the last grenade switches weapons at once.
  if (auto* player = ArmedPlayer::get(); player && ammo().left < 1) player->SwitchToNextWeapon();
}
