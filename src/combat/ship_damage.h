// How one sees what is left of a ship. Both are components of its template:
//
//   <ShipSailsDestruction sails="chassis/mainSail, chassis/foreSail"/>
//
//   SinkingShip::Begin(*chassis, "effects/ship-sinks");     // its ship is gone, and this is what
//   is left
#pragma once

#include "combat/health.h"

/// The sails are torn more and more as the ship loses hit points. The children of each are what it
/// looks like, from whole to rags. Beside the Health.
class ShipSailsDestruction : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> sails;
  DESCRIBE(ShipSailsDestruction, engine::Component, sails)
  REQUIRED(sails)

  void OnStart() override;

 private:
  void Show() const;
};

/// What is seen of a beaten ship: its sails come down, it leans over and sinks.
class SinkingShip : public engine::Component {
 public:
  DESCRIBE(SinkingShip, engine::Component)

  /// Takes that part away from its ship. The effect, such as bubbles, stays where it sinks.
  static void Begin(engine::Object& hull, const std::string& effect);
  void OnCreated() override;
  void OnFrame() override;

 private:
  std::vector<std::pair<engine::Ref<engine::Object>, engine::vec3>> sails_;  // and where they hung
  engine::vec3 from_{0}, angles_{0};
  float leans_ = 1;  // to the right, or -1
  float passed_ = 0;
};
