// What is heard and seen of something that moves: on its object, beside the Body. Both rest while
// nobody drives the vehicle.
#pragma once

#include "engine/bodies/body.h"
#include "engine/graphics/particles.h"
#include "engine/sound/sound_source.h"

class VehicleController;

/// An engine that sings with the speed.
class EngineSoundsBasedOnVelocity : public engine::Component {
 public:
  static constexpr float SPEED_TO_PLAY_FULL_VOLUME = 3, SPEED_TO_STOP_ENGINE_SOUNDS = 0.5f,
                         MAX_PITCH_CHANGE = 0.3f;
  engine::Ref<engine::SoundSource> engineSound;  // the one on the same object, if none is given
  float speedToMaxPitch = 10;
  float idleVolume = 0;  // while a driven one stands
  DESCRIBE(EngineSoundsBasedOnVelocity, engine::Component, engineSound, speedToMaxPitch, idleVolume)

  void PlayAtVolume(float volume);

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Body> body_;
  engine::Ref<VehicleController> controller_;
};

/// Dust, spray or exhaust.
class ParticleEmitterBasedOnVelocity : public engine::Component {
 public:
  enum class Over { Anything, Ground, Water };
  static constexpr float SPEED_TO_PLAY_FULL_VOLUME = 6, SPEED_TO_STOP_ENGINE_SOUNDS = 3;
  engine::Ref<engine::ParticleSystem> particleSystemToControl;
  Over over = Over::Anything;
  DESCRIBE(ParticleEmitterBasedOnVelocity, engine::Component, particleSystemToControl, over)
  REQUIRED(particleSystemToControl)

  void OnCreated() override;
  void OnPhysicsStep() override;

 private:
  bool IsOverIt() const;
  engine::Ref<engine::Body> body_;
  engine::Ref<VehicleController> controller_;
  float maxEmissionRate_ = 0;
};
DESCRIBE_ENUM_IN(ParticleEmitterBasedOnVelocity, Over, Anything, Ground, Water)
