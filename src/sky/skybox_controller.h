#pragma once

#include "engine/core/object.h"
#include "engine/graphics/material.h"

/// Beside a SunController: lets the sky's material cross-fade between day and night.
class SkyboxController : public engine::Component {
 public:
  /// Of clouds and stars, which take their colours from the sky.
  std::vector<std::shared_ptr<engine::Material>> alongside;
  DESCRIBE(SkyboxController, engine::Component, alongside)

  /// 0 by day, 1 at night.
  float NightFactor() const;

  void OnFrame() override;

 private:
  void TakeSky();

  std::shared_ptr<engine::Material> skyboxMaterial_;
};
