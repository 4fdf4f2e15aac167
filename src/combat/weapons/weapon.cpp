/*
 * Gives the weapons their common basis: the player's aim ray, the object that counts as the
 * shooter, the aim circle's size and the fading kick.
 */
#include "combat/weapons/weapon.h"

#include "common/scene/camera_handle.h"
#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "player/player.h"
#include "screens/play/controls_for.h"

REGISTER_COMPONENT(Weapon)

using engine::vec3;

Aim Aim::OfPlayer() {
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return {};
  const engine::Object& lens = camera->Owner();
  const Player* player = Player::get();
  const vec3 eyes = player ? player->Eyes().Position() : lens.Position();
  // Moves the start forward to the depth of the eyes, so that a shot can't hit what stands between
  // a third-person camera and the player.
  const float cameraDistance = std::max(glm::dot(eyes - lens.Position(), lens.Forward()), 0.0f);
  return {lens.Position() + lens.Forward() * cameraDistance, lens.Forward()};
}

const engine::Object* Aim::Shooter() {
  if (const engine::Object* vehicle = Combat::PlayersVehicle()) return vehicle;
  const Player* player = Player::get();
  return player ? &player->Owner() : nullptr;
}

std::optional<engine::Physics::Hit> Aim::Ray(float length) const {
  return engine::Physics::Ray(from, direction, length,
                              {engine::Layer::Everything, engine::Triggers::Ignored, Shooter()});
}

float Weapon::AimRange() const {
  constexpr float TouchFactor = 1.8f, MaxExtra = 0.04f;
  const bool byFinger = ControlsFor::InUse() == ControlsFor::Hands::Touch;
  // By finger, 0.03 becomes 0.054, but 0.1 becomes 0.14 instead of 0.18. A range of 0 stays 0.
  return byFinger ? std::min(range * TouchFactor, range + MaxExtra) : range;
}

void Weapon::SetAnimationTrigger(std::string_view name) const {
  if (auto* animator = Owner().GetInChildren<engine::Animator>()) animator->SetTrigger(name);
}

void Weapon::OnFrame() { kick_ *= std::exp(-14 * engine::Clock::Delta()); }
