// Sound and particles that follow a Body's speed. Both components go on the Body's object. On a
// vehicle they are off while it is parked.
#pragma once

#include "engine/bodies/body.h"
#include "engine/graphics/particles.h"
#include "engine/sound/sound_source.h"

class VehicleController;

/// Loops an engine sound whose volume and pitch rise with the speed.
class EngineSoundsBasedOnVelocity : public engine::Component {
 public:
  static constexpr float SPEED_TO_PLAY_FULL_VOLUME = 3, SPEED_TO_STOP_ENGINE_SOUNDS = 0.5f,
                         MAX_PITCH_CHANGE = 0.3f;
  engine::Ref<engine::SoundSource> engineSound;  // defaults to the one on the same object
  float speedToMaxPitch = 10;  // the speed that raises the pitch by MAX_PITCH_CHANGE
  /// The engine sound's least volume while the vehicle is driven; at 0 the sound stops when the
  /// vehicle does.
  float idleVolume = 0;
  DESCRIBE(EngineSoundsBasedOnVelocity, engine::Component, engineSound, speedToMaxPitch, idleVolume)

  /// Starts the sound if it is silent, and sets its volume. Traffic cars call this directly.
  void PlayAtVolume(float volume);

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Body> body_;
  engine::Ref<VehicleController> controller_;
};

/// Emits particles such as dust or spray, more of them the faster the Body moves.
class ParticleEmitterBasedOnVelocity : public engine::Component {
 public:
  enum class Over { Anything, Ground, Water };
  static constexpr float SPEED_TO_PLAY_FULL_VOLUME = 6, SPEED_TO_STOP_ENGINE_SOUNDS = 3;
  engine::Ref<engine::ParticleSystem> particleSystemToControl;
  Over over = Over::Anything;  // particles are emitted only above this kind of surface
  DESCRIBE(ParticleEmitterBasedOnVelocity, engine::Component, particleSystemToControl, over)
  REQUIRED(particleSystemToControl)

  void OnCreated() override;
  void OnPhysicsStep() override;

 private:
  bool IsOverSurface() const;
  engine::Ref<engine::Body> body_;
  engine::Ref<VehicleController> controller_;
  float maxEmissionRate_ = 0;
};
DESCRIBE_ENUM_IN(ParticleEmitterBasedOnVelocity, Over, Anything, Ground, Water)
