// Components that show the damage to a ship, and its sinking.
//
//   <ShipSailsDestruction sails="chassis/mainSail, chassis/foreSail"/>
//
//   SinkingShip::Begin(*chassis, "effects/ship-sinks");     // when the ship dies
#pragma once

#include "combat/health.h"

/// Tears the sails as the ship loses hit points. Each sail has one child for each stage, from whole
/// to rags. Needs a Health on the same object.
class ShipSailsDestruction : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> sails;
  DESCRIBE(ShipSailsDestruction, engine::Component, sails)
  REQUIRED(sails)

  void OnStart() override;

 private:
  void Show() const;
};

/// Animates the wreck of a ship: the sails come down, and the hull leans over and sinks.
class SinkingShip : public engine::Component {
 public:
  DESCRIBE(SinkingShip, engine::Component)

  /// Detaches `hull` from its ship and lets it sink. The template at the path `effect` is spawned
  /// at the hull's position.
  static void Begin(engine::Object& hull, const std::string& effect);
  void OnCreated() override;
  void OnFrame() override;

 private:
  /// The sails, each with its original position.
  std::vector<std::pair<engine::Ref<engine::Object>, engine::vec3>> sails_;
  engine::vec3 startPosition_{0}, startAngles_{0};
  float side_ = 1;     // the side to which the sinking hull leans: 1 right, -1 left
  float elapsed_ = 0;  // seconds since the ship began to sink
};
