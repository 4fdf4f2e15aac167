#pragma once

#include "vehicles/hover_force.h"
#include "vehicles/vehicle_controller.h"

/// A car. Its body hovers high enough to drive over one-block steps; the wheels are only visual. In
/// the air it can hardly be steered, and it rights itself to land on its wheels.
class HoverCar : public VehicleController {
 public:
  std::vector<HoverPoint> hoverPoints;          // the suspension points, one at each corner
  float hoverForce = 3000, hoverDamping = 300;  // the hover points' spring force and damping
  float forwardAcceleration = 8000, reverseAcceleration = 4000;  // force at full stick
  float groundedDrag = 3, waterDrag = 10;  // the body's drag over ground and over water
  /// The least speed, forwards or in reverse, at which the car can steer.
  float turringMinimum = 1.5f;
  float turnStrength = 1000;  // steering torque at full stick
  /// Multiplies the velocity in each physics step, by the angle in degrees between heading and
  /// velocity. It makes a skid lose speed.
  engine::Curve dumpValueByVelocityAngle = engine::Curve::Line(20, 1, 90, 0.97f);
  float lean = 7;     // degrees that the chassis leans into a bend
  float gravity = 0;  // extra downward acceleration while airborne

  engine::Ref<engine::Object> chassis;  // the visible part, which includes the seat
  engine::Ref<engine::Object> steeringWheel;
  engine::vec3 steeringWheelTurns{0, 0, -1};  // the local axis that the steering wheel turns about
  float steeringWheelMaxAngle = 80;           // degrees at full stick
  std::vector<engine::Ref<engine::Object>> wheels;  // the wheel models, front wheels first
  int steeredWheels = 2;  // how many of the first `wheels` turn with the steering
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
  /// Turns the car's body for one physics step. `turnValue` is -1 to 1, positive to the right.
  virtual void Turn(float turnValue);
  /// Returns the fraction of `lean` to show now: -1 to 1, positive to the right.
  virtual float LeanFraction() const;
  /// Whether the car keeps its heading now, whatever it hits.
  virtual bool IsStraight() const;

 private:
  void KeepHeading();
  void Accelerate(float grip);
  void KeepUpright(bool grounded);
  void LimitTilt();
  float DepthInSteps() const;
  void MoveCarWheel();

  float currentWheelRotation_ = 0, leaning_ = 0;
  float heading_ = 0;  // the yaw in degrees that the car keeps while it isn't steered
  float lift_ = 0;     // how far the chassis is raised above steps, in units
  float lying_ = 0;    // seconds that the car has been lying on its side or roof
  engine::quat steeringWheelRest_{engine::NoTurn};
};
