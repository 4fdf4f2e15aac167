#pragma once

#include "vehicles/vehicle_controller.h"

enum class BoatType { Wood, Motor, Yacht, Fishing, Tourist, SportFishing };
DESCRIBE_ENUM(BoatType, Wood, Motor, Yacht, Fishing, Tourist, SportFishing)

/// What a boat is to who fishes from it.
struct BoatData {
  BoatType boatType = BoatType::Wood;
  int increaseFishingRangeValue = 0, increaseFishingDeepValue = 0;
  bool rotateWhenFishing = false;  // the player turns and casts over the side, not ahead
  DESCRIBE(BoatData, void, boatType, increaseFishingRangeValue, increaseFishingDeepValue,
           rotateWhenFishing)
};

/// Floats, and goes where there is water. Its body only turns to the sides, so it can't turn over:
/// that it rolls on the waves and leans into bends is only seen. Its origin is at the waterline.
class Boat : public VehicleController {
 public:
  BoatData boatData;
  float deadZone = 0.1f;  // stick travel below which there is no thrust
  float forwardAcceleration = 8000, reverseAcceleration = 4000;  // force at full stick
  float turnStrength = 1000;                                     // torque at full stick
  float groundedDrag = 3;                                        // the body's drag
  float dumpValue = 0.99f;  // multiplies the velocity in each physics step
  /// Local points where buoyancy acts: each is pushed up below the water level, and down above it.
  std::vector<engine::vec3> hoverPoints;
  float gravityForce = 1000;  // the buoyancy force at each hover point
  float room = 4;             // units of water that it needs around its middle
  float lean = 6;             // degrees into a bend at full speed; below 0 out of it
  float bowRise = 3;          // degrees at full speed

  engine::Ref<engine::Object> chassis;                // all that is seen, with the seat
  engine::Ref<engine::Object> steeringWheel, rudder;  // turn with the wheel
  engine::Ref<engine::Object> sail;                   // swings out of the wind
  DESCRIBE(Boat, VehicleController, boatData, deadZone, groundedDrag, dumpValue, hoverPoints,
           gravityForce, forwardAcceleration, reverseAcceleration, turnStrength, room, lean,
           bowRise, chassis, steeringWheel, rudder, sail)
  REQUIRED(chassis, hoverPoints)

  bool isWaterVehicle() const override { return true; }
  void OnCreated() override;
  void OnFrame() override;

 protected:
  std::optional<engine::vec3> RoomInTerrainNear(engine::vec3 place) const override;
  void Drive() override;
  void Rest() override;

 private:
  bool Float();
  bool IsHeadingForWater() const;
  void StopDrifting() const;
  void ReturnToWater();
  void LetFishPass();

  float pitch_ = 0, roll_ = 0, swing_ = 0;  // degrees, as they are seen
  float aground_ = 0;                       // seconds without water below
  double looksForFish_ = 0;
};
