#pragma once

#include "vehicles/hover_force.h"
#include "vehicles/vehicle_controller.h"

/// A car. It floats above the ground, high enough to run over steps, and its wheels are only drawn.
/// In the air it only falls, and turns its wheels down.
class HoverCar : public VehicleController {
 public:
  std::vector<HoverPoint> hoverPoints;  // at the corners
  float hoverForce = 3000, hoverDamping = 300;
  float forwardAcceleration = 8000, reverseAcceleration = 4000;
  float groundedDrag = 3, waterDrag = 10;
  float turringMinimum = 1.5f;  // it turns only when it goes so fast
  float turnStrength = 1000;
  /// What is left of its speed after a step, by the degrees between where it looks and where it
  /// goes.
  engine::Curve dumpValueByVelocityAngle = engine::Curve::Line(20, 1, 90, 0.97f);
  float lean = 7;     // degrees into a bend
  float gravity = 0;  // added to that of the world, in the air

  engine::Ref<engine::Object> chassis;  // all that is seen, with the seat
  engine::Ref<engine::Object> steeringWheel;
  engine::vec3 steeringWheelTurns{0, 0, -1};  // about this axis of its own
  float steeringWheelMaxAngle = 80;
  std::vector<engine::Ref<engine::Object>> wheels;  // each below the hover point of its number
  int steeredWheels = 2;                            // the first ones
  float wheelRadius = 0.35f;
  DESCRIBE(HoverCar, VehicleController, hoverPoints, hoverForce, hoverDamping, forwardAcceleration,
           reverseAcceleration, groundedDrag, waterDrag, turringMinimum, turnStrength,
           dumpValueByVelocityAngle, lean, gravity, chassis, steeringWheel, steeringWheelTurns,
           steeringWheelMaxAngle, wheels, steeredWheels, wheelRadius)
  REQUIRED(hoverPoints, chassis)

  void OnCreated() override;
  void OnFrame() override;

 protected:
  void Drive() override;
  void Rest() override;
  /// Turns it, by the wheel's place.
  virtual void Turn(float turnValue);
  /// How much of its `lean`, -1..1 to the right.
  virtual float Leans() const;

 private:
  void Push(float grip);
  void KeepUpright(bool grounded);
  void MoveCarWheel();

  float currentWheelRotation_ = 0, leaning_ = 0;
  float lying_ = 0;  // seconds on its side
  engine::quat wheelAtRest_{engine::NoTurn};
};
