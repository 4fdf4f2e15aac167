#pragma once

#include <string_view>

#include "engine/core/template.h"
#include "engine/graphics/particles.h"

/// A particle effect that a rhythm game shows over a person. The effect is destroyed with this
/// Hearts object.
class Hearts {
 public:
  /// Spawns the particle template `effect` on a person, `height` blocks above the feet.
  /// `startDelay` is in real seconds.
  Hearts(std::string_view effect, engine::Object& person, float height, float startDelay = 0) {
    engine::Object& copy = engine::Instantiate(*engine::Load<engine::Template>(effect), &person);
    copy.SetPosition(person.Position() + engine::Up * height);
    particles_ = copy.Get<engine::ParticleSystem>();
    particles_->startDelay = startDelay;
  }
  Hearts(const Hearts&) = delete;
  ~Hearts() {
    if (particles_) engine::Destroy(&particles_->Owner());
  }

  void Restart() {
    if (particles_) particles_->Restart();
  }

 private:
  engine::Ref<engine::ParticleSystem> particles_;
};
