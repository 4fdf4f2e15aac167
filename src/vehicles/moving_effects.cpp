/*
 * Drives an engine sound and a particle system from a body's speed. Both components look up the
 * Body and an optional VehicleController when they are created; without a Body their physics steps
 * do nothing, and without a controller they never count as parked. A step either stops the effect,
 * or starts it and scales it by speed.
 */
#include "vehicles/moving_effects.h"

#include "engine/core/clock.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(EngineSoundsBasedOnVelocity)
REGISTER_COMPONENT(ParticleEmitterBasedOnVelocity)

using engine::vec3;

namespace {
bool Moves(vec3 velocity, float minSpeed) {
  // Vertical speed is left out, so falling or bobbing on the spot doesn't count as moving.
  return std::abs(velocity.x) >= minSpeed || std::abs(velocity.z) >= minSpeed;
}
}  // namespace

void EngineSoundsBasedOnVelocity::OnCreated() {
  if (!engineSound) engineSound = Owner().Get<engine::SoundSource>();
  body_ = Owner().Get<engine::Body>();
  controller_ = Owner().Get<VehicleController>();
  if (!engineSound) return;
  engineSound->loop = true;
  engineSound->volume = 0;
}

void EngineSoundsBasedOnVelocity::PlayAtVolume(float volume) {
  if (!engineSound) return;
  if (!engineSound->IsPlaying()) engineSound->Play();
  engineSound->volume = volume;
}

/// Mutes the engine while the game is paused.
void EngineSoundsBasedOnVelocity::OnFrame() {
  if (engineSound) engineSound->mute = engine::Clock::Scale() == 0;
}

void EngineSoundsBasedOnVelocity::OnPhysicsStep() {
  if (!engineSound || !body_) return;
  if (controller_ && !controller_->Enabled()) return;  // CarMob controls the sound of traffic
  const vec3 velocity = body_->Velocity();
  const bool parked = controller_ && !controller_->isInUse();
  const bool idles = controller_ && idleVolume > 0;
  if (parked || (!idles && !Moves(velocity, SPEED_TO_STOP_ENGINE_SOUNDS)))
    return engineSound->Stop();
  const float speed = glm::length(velocity);
  PlayAtVolume(std::clamp(speed / SPEED_TO_PLAY_FULL_VOLUME, idleVolume, 1.0f));
  // The pitch isn't capped: with speedToMaxPitch 10, speed 5 gives 1.15 and speed 20 gives 1.6.
  engineSound->pitch = speed / speedToMaxPitch * MAX_PITCH_CHANGE + 1;
}

void ParticleEmitterBasedOnVelocity::OnCreated() {
  // The rate set on the particle system becomes the upper limit; it must be read before the
  // physics steps overwrite it.
  maxEmissionRate_ = particleSystemToControl->rate;
  body_ = Owner().Get<engine::Body>();
  controller_ = Owner().Get<VehicleController>();
  particleSystemToControl->Stop();
}

/// Whether the effect is right above the surface that it needs, such as water. Only its own cell
/// and the one below are checked.
bool ParticleEmitterBasedOnVelocity::IsOverSurface() const {
  using Dunmarl::Standing::Matter;
  if (over == Over::Anything) return true;
  vec3 position = particleSystemToControl->Owner().Position();
  for (int i = 0; i < 2; ++i, --position.y) {
    const Matter matter = Dunmarl::Standing::At(position);
    // The first cell that isn't air decides; two cells of air mean no surface, so a high jump ends
    // the emission.
    if (matter != Matter::Air) return (matter == Matter::Water) == (over == Over::Water);
  }
  return false;
}

void ParticleEmitterBasedOnVelocity::OnPhysicsStep() {
  if (!body_) return;
  const vec3 velocity = body_->Velocity();
  const bool parked = controller_ && !controller_->isInUse();
  if (parked || !Moves(velocity, SPEED_TO_STOP_ENGINE_SOUNDS) || !IsOverSurface())
    return particleSystemToControl->Stop();
  particleSystemToControl->Play();
  // Moving means at least 3 on one axis here, so emission starts at half the full rate, 3 / 6, and
  // is full from speed 6.
  particleSystemToControl->rate =
      std::min(glm::length(velocity) / SPEED_TO_PLAY_FULL_VOLUME, 1.0f) * maxEmissionRate_;
}
