#pragma once

#include "vehicles/hover_force.h"
#include "vehicles/vehicle_controller.h"

/// Base of the helicopter and the plane. In flight the body has no gravity and a strong drag, so
/// its speed follows its thrust. Only the model banks; the body never rolls over. Left in the air
/// without a pilot, the vehicle comes down by itself and parks.
class FlyingVehicle : public VehicleController {
 public:
  engine::Ref<engine::Object> model;  // the visible part, which includes the seat
  float flightDrag = 10;              // the body's drag while it flies
  float dumpValue = 0.995f;           // damping: multiplies the thrust in each physics step
  /// The vehicle counts as landed below this height over the ground.
  float groundDistanceCheck = 1.5f;
  float desiredDistance = 7;  // how many units the chase camera stays behind the vehicle
  /// The chase camera's height in units, by the result of `CameraStep` (about 0 to 1).
  engine::Curve cameraHeightByVelocity{};
  DESCRIBE(FlyingVehicle, VehicleController, model, flightDrag, dumpValue, groundDistanceCheck,
           desiredDistance, cameraHeightByVelocity)
  REQUIRED(model)

  bool NeedThrust() const override { return true; }
  void OnFrame() override;
  void OnPhysicsStep() override;

 protected:
  /// Applies the forces of one physics step. Without a pilot it gets neutral input until it parks.
  virtual void Fly(const Steering& input) = 0;
  /// Returns how far to widen the chase camera's view and raise it, from 0 to about 1. Called once
  /// a frame.
  virtual float CameraStep() = 0;

  void Drive() override { FlyOneStep(steering()); }
  void Rest() override;
  void OnDriver(bool sits) override;
  float UpdateFov() override;

  /// Returns `input` with the sideways stick set to turn towards the pilot's aim, if the pilot aims
  /// a weapon and doesn't steer. If the pilot aims and steers, it turns the view along instead.
  Steering SteerTowardsAim(Steering input);
  /// Returns the thrust that holds `speed`, in units a second, against the drag.
  float ThrustFor(float speed) const { return speed * body().mass * flightDrag; }
  /// Removes a fraction of the pitch and roll of the body's rotation; 1 or more levels it at once.
  void Stabilize(float fraction) const;
  /// Eases the vehicle's visible `model` to a local rotation. In each physics step it turns by that
  /// fraction of the remaining angle.
  void TurnModel(engine::quat rotation, float fraction) {
    modelTarget_ = rotation, modelFraction_ = fraction;
  }

  static constexpr float MaxHeight =
      16;  // the greatest height above ground that Height() can measure
  static constexpr float Ceiling = 150;  // the world height above which the vehicle stops climbing
  /// The distance down to ground or water, at most `MaxHeight`.
  float Height() const { return ground_.below; }
  bool IsOverWater() const { return ground_.onWater; }

  float thrust_ = 0;  // the engine's force: upwards for a helicopter, forwards for a plane

 private:
  void FlyOneStep(const Steering& input);

  HoverPoint ground_{.hoverHeight = MaxHeight};
  engine::Ref<SmoothFollow2> follower_;
  engine::quat modelTarget_{engine::NoTurn};
  float modelFraction_ = 1;
  float lastYaw_ = 0;
};
