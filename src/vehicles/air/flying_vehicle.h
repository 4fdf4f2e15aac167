#pragma once

#include "vehicles/hover_force.h"
#include "vehicles/vehicle_controller.h"

/// What flies. Left alone in the air it comes down by itself and stands still. Its body never rolls
/// over: that it leans is only seen. An armed one turns to where its pilot looks, as long as his
/// hands leave it to his eyes.
class FlyingVehicle : public VehicleController {
 public:
  engine::Ref<engine::Object> model;  // all that is seen, with the seat
  DESCRIBE(FlyingVehicle, VehicleController, model)
  REQUIRED(model)

  void OnFrame() override;
  void OnPhysicsStep() override;

 protected:
  /// Each step in which it isn't parked. Nobody's hands steer it on its way down.
  virtual void Fly(const Steering& hands) = 0;

  void Drive() override { Fly(steering()); }
  /// The same hands, helped by his eyes.
  Steering ByHisLook(Steering hands);
  void Rest() override;

  /// Turns the body towards this slope, and to the side; degrees, and degrees a second.
  void Turn(float pitch, float yawRate);
  /// How it is seen from now on: it goes there softly.
  void Lean(float pitch, float roll) { leaning_ = {pitch, 0, roll}; }

  static constexpr float Sight = 16;  // down to the ground
  HoverPoint ground_{.hoverHeight = Sight};
  float Height() const { return ground_.below; }  // above ground or water; at most Sight

 private:
  engine::vec3 leaning_{0}, leans_{0};
  float lastYaw_ = 0;
};
