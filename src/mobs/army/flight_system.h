#pragma once

#include <optional>

#include "engine/bodies/body.h"

/// How a toy plane flies: always on, in wide bends, over whatever stands in its way and round what
/// is too high for it. Beside a Body that isn't kinematic.
class FlightSystem : public engine::Component {
 public:
  float speed = 25, speedMax = 31;    // units a second; the latter for who hurries
  float rotationSpeed = 130;          // degrees a second
  float climbSpeed = 13;              // units a second, up and down
  engine::Ref<engine::Object> model;  // leans into the bend
  engine::Ref<engine::Object> propeller;
  DESCRIBE(FlightSystem, engine::Component, speed, speedMax, rotationSpeed, climbSpeed, model,
           propeller)
  REQUIRED(model)

  engine::vec3 positionTarget{0};                // its height counts for nothing
  float above = 25;                              // the land, units
  float lowest = -INFINITY, ceiling = INFINITY;  // wherever the land is

  bool hurries = false;
  /// The place that its nose dips to, as far as it can; none looks where it flies.
  std::optional<engine::vec3> aimsAt;
  engine::vec3 Nose() const { return model->Forward(); }
  /// Nobody flies it any more.
  void Fall() { falls_ = true; }
  /// Of the ground in that column, or of the water or a house on it; none where it isn't loaded.
  static std::optional<float> TopOfLand(engine::vec3 place);

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnFrame() override;

 private:
  void Look();
  float HighestOnTheWay(float aside) const;
  void FeelWalls();

  engine::Ref<engine::Body> body_;
  double looksAgain_ = 0;
  float floor_ = 0;             // the highest below it and soon ahead
  float avoids_ = 0;            // to that side; 0: nothing is in its way
  float turn_ = 0, climb_ = 0;  // degrees and units a second
  float hurry_ = 0;             // units a second above its usual speed
  float pitch_ = 0;             // of its nose, degrees upwards
  float heldFor_ = 0;           // seconds
  bool falls_ = false;
  engine::vec3 lastPlace_{0};
};
