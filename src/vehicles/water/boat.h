#pragma once

#include "vehicles/vehicle_controller.h"

enum class BoatType { Wood, Motor, Yacht, Fishing, Tourist, SportFishing };
DESCRIBE_ENUM(BoatType, Wood, Motor, Yacht, Fishing, Tourist, SportFishing)

/// How a boat affects fishing.
struct BoatData {
  BoatType boatType = BoatType::Wood;  // decides which quests a catch counts for
  // The cells added to the radius and to the depth of the search for water to fish in.
  int increaseFishingRangeValue = 0, increaseFishingDeepValue = 0;
  bool rotateWhenFishing = false;  // the player turns and casts over the side, not ahead
  DESCRIBE(BoatData, void, boatType, increaseFishingRangeValue, increaseFishingDeepValue,
           rotateWhenFishing)
};

/// A boat. It floats and can't be driven onto land. Its body only yaws, so it can't capsize;
/// rolling on waves and leaning into bends are visual. Its origin is at the waterline.
class Boat : public VehicleController {
 public:
  BoatData boatData;
  float deadZone = 0.1f;  // stick travel below which there is no thrust
  float forwardAcceleration = 8000, reverseAcceleration = 4000;  // force at full stick
  float turnStrength = 1000;                                     // steering torque at full stick
  float groundedDrag = 3;   // the drag of the boat's physics body
  float dumpValue = 0.99f;  // damping: multiplies the velocity in each physics step while driven
  /// Local points where buoyancy acts: each is pushed up below the water level, and down above it.
  std::vector<engine::vec3> hoverPoints;
  float gravityForce = 1000;  // the buoyancy force at each hover point
  float room = 4;             // the width of open water that the boat needs to spawn, in units
  float lean = 6;     // degrees that the boat leans into a bend at full speed; negative: outwards
  float bowRise = 3;  // degrees that the bow rises at full speed

  engine::Ref<engine::Object> chassis;  // the boat's visible model, which includes the seat
  engine::Ref<engine::Object> steeringWheel, rudder;  // optional; they turn with the steering
  engine::Ref<engine::Object> sail;                   // optional; it swings with the steering
  DESCRIBE(Boat, VehicleController, boatData, deadZone, groundedDrag, dumpValue, hoverPoints,
           gravityForce, forwardAcceleration, reverseAcceleration, turnStrength, room, lean,
           bowRise, chassis, steeringWheel, rudder, sail)
  REQUIRED(chassis, hoverPoints)

  bool isWaterVehicle() const override { return true; }
  void OnCreated() override;
  void OnFrame() override;
  void OnContactStay(const engine::Contact& contact) override;

 protected:
  std::optional<engine::vec3> RoomInTerrainNear(engine::vec3 position) const override;
  void Drive() override;
  void Rest() override;

 private:
  bool Float();
  void ReturnToWater();
  void LetCreaturesPass();

  float pitch_ = 0, roll_ = 0, swing_ = 0;  // the visual angles of chassis and sail, in degrees
  float aground_ = 0;                       // seconds for which the boat has had no water below it
  bool isBlocked_ = false;        // true if something stood in the way in the last physics step
  double nextCreatureCheck_ = 0;  // the game time of the next search for creatures near the hull
};
