#pragma once

#include "engine/device.h"
#include "engine/graphics/particles.h"

/// Facts about the application and its objects that each version of the engine tells in another
/// way.
struct VersionDependend {
  /// The name under which the system knows the game.
  static const std::string& applicationBundleIdentifier() {
    return engine::Device::ApplicationName();
  }
  static float GetParticleSystemDuration(const engine::ParticleSystem& system) {
    return system.duration;
  }
};
