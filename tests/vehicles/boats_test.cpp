/*
 * Drives boats from a table of paths and expected speeds over an artificial sea and checks speed,
 * turning, shores, stranding, parking and creatures in the hull. The fixture's constructor fills
 * the sea and starts the boat of the current row, so a test body begins with the player at the
 * wheel and the boat settled for a second. Tests then replace parts of the sea with ground, steer
 * through Go and read the result from At and Speed. Terrain has to be filled before the boat is
 * moved or driven on.
 */
#include "engine/bodies/colliders.h"
#include "tests/vehicles/driving.h"
#include "tests/vehicles/vehicle_name.h"

namespace {
using engine::vec3;

struct BoatRow {
  const char* path;
  float speed;  // the boat reaches at least this speed, in units a second
};
// GoogleTest finds this function by argument-dependent lookup and prints the path when a row
// fails, not the bytes of the struct.
void PrintTo(const BoatRow& row, std::ostream* out) { *out << row.path; }

/// Puts a boat on a sea that is four cells deep, with its surface at y = -0.5.
struct Boats : DrivingTest, testing::WithParamInterface<BoatRow> {
  Boats() {
    // Both corners are included, so y runs over the four layers from -4 to -1. Cells are centred
    // on whole numbers, which puts the top of layer -1 at -0.5.
    Fill({-30, -4, -40}, {30, -1, 40}, Water);
    Start(GetParam().path, {0, 0.6f, -30});
  }
};

TEST_P(Boats, ReachTheirExpectedSpeedAndTurn) {
  EXPECT_NEAR(At().y, -0.5f, 0.2f);
  EXPECT_LT(Speed(), 0.5f);
  Go(4, 1);
  EXPECT_GT(Speed(), GetParam().speed);
  EXPECT_LT(Speed(), 20);
  EXPECT_LT(Speed(), vehicle->maxVelocity + 0.3f);
  EXPECT_NEAR(At().x, 0, 0.5f);
  Go(1.2f, 1, 1);
  EXPECT_GT(vehicle->Owner().Forward().x, 0.3f) << "to the right";
  EXPECT_NEAR(vehicle->Owner().Up().y, 1, 1e-3);
  // Two seconds of backwards thrust and one of coasting have to use up the speed from the turn.
  Go(2, -1);
  Go(1, 0);
  EXPECT_LT(Speed(), 2);
}

TEST_P(Boats, StopAtTheShoreAndReverseAwayFromIt) {
  // The land begins at z = -5 and its top is level with the water, so a boat that runs up on it
  // shows in z rather than in y.
  Fill({-30, -4, -5}, {30, -1, 30}, Ground);
  Go(6, 1);
  EXPECT_LT(At().z, -5);
  EXPECT_LT(At().y, 0.3f);
  Go(1, 1, 1);  // along the shore
  Go(2, -1);
  EXPECT_LT(At().z, -8);
}

/// The player holds the key for forwards, or for backwards, all the time.
TEST_P(Boats, CanBeSteeredOffAnyShore) {
  struct Shore {
    const char* name;
    float slope;  // cells that the shore comes nearer for each cell to the side; 0 is straight
    int height;   // cells above the water
  };
  for (const auto& [name, slope, height] :
       {Shore{"a beach", 0, 0}, Shore{"a harbour wall", 0, 3}, Shore{"a slanting beach", 1, 0},
        Shore{"a slanting cliff", 1, 3}, Shore{"a flat slant", 0.3f, 0}, Shore{"beside", 9, 0}})
    for (const float side : {-1.0f, 1.0f})
      for (const float direction : {-1.0f, 1.0f}) {
        SCOPED_TRACE(engine::Join(name, ", shore to the ", side < 0 ? "left" : "right",
                                  direction < 0 ? ", backwards" : ""));
        // The same boat goes through all the cases, so the sea is restored first and then the
        // cells above it are cleared of the last cliff, whose top layer is y = 2.
        Fill({-30, -4, -40}, {30, -1, 40}, Water);
        Fill({-30, 0, -40}, {30, 3, 40}, 0);
        // A column is land where z + side * slope * x > 0. With slope 9 and side 1, a boat at z =
        // -15 has land from x = 2 on, since 18 > 15, so the shore is right beside it. A height of
        // 0 ends the land at layer -1, level with the water.
        for (int x = -30; x <= 30; ++x)
          for (int z = -40; z <= 40; ++z)
            if (float(z) + side * slope * float(x) > 0)
              Fill({x, -4, z}, {x, height - 1, z}, Ground);
        vehicle->Owner().SetPosition({0, -0.5f, -15});
        // Turned by 180 degrees, the boat runs stern first towards the same shore when it goes
        // backwards.
        vehicle->Owner().SetAngles({0, direction < 0 ? 180.0f : 0, 0});
        vehicle->body().SetVelocity(vec3(0));
        vehicle->body().SetAngularVelocity(vec3(0));
        Go(6, direction);
        const vec3 stranded = At();
        float took = 0;
        // The player steers away from the nearer side and keeps the throttle. With the shore on
        // the right, sideways is -1 forwards and 1 backwards. The limit of 10 seconds ends the
        // loop for a boat that stays stuck, which then fails the check below.
        while (took < 10 && glm::distance(At(), stranded) < 3)
          Go(0.5f, direction, -side * direction), took += 0.5f;
        EXPECT_LT(took, 6);
      }
}

TEST_P(Boats, ReturnToTheWaterWhenStrandedOnLand) {
  Fill({-30, -4, -10}, {30, -1, 30}, Ground);
  // The boat lies about four cells inland, and nobody touches the controls.
  vehicle->Owner().SetPosition({0, 1, -6});
  Go(4, 0);
  EXPECT_LT(At().z, -10);
  EXPECT_NEAR(At().y, -0.5f, 0.3f);
}

TEST_P(Boats, StayAfloatWhileParked) {
  vehicle->StopUsing();
  const vec3 before = At();
  Go(20, 0);
  EXPECT_LT(glm::distance(before, At()), 1);
}

TEST_P(Boats, ArentLiftedOrSunkByCreaturesInsideTheHull) {
  const float height = At().y;
  for (const char* kind : {"Sheep", "Horse", "Zombie"})
    for (const float above : {0.8f, -1.6f}) {
      SCOPED_TRACE(engine::Join(kind, above > 0 ? " on deck" : " below the hull"));
      auto* creature = engine::Instantiate(engine::Join("mobs/", kind, "/", kind));
      creature->SetPosition(At() + vec3(0, above, 0.2f));
      // The height is checked every tenth of a second, so a short jolt is noticed as well as a
      // lasting lift.
      for (int i = 0; i < 30; ++i) {
        Go(0.1f, 0);
        ASSERT_NEAR(At().y, height, 0.3f);
      }
      Go(3, 0);
      // The conversion to std::string compares the text; two char pointers would be compared by
      // address. A zombie may still touch the hull at the end, the other creatures may not.
      const bool hunts = kind == std::string("Zombie");
      for (auto* hull : vehicle->Owner().GetAllInChildren<engine::Collider>())
        EXPECT_TRUE(hunts || !hull->Intersects(*creature->Get<engine::Collider>()));
      engine::Destroy(creature);
    }
}

INSTANTIATE_TEST_SUITE_P(Sea, Boats,
                         testing::Values(BoatRow{"vehicles/SailingBoat/SailingBoat", 6},
                                         BoatRow{"vehicles/MotorBoat/MotorBoat", 11},
                                         BoatRow{"vehicles/FishingBoat/FishingBoat", 7},
                                         BoatRow{"vehicles/TouristBoat/TouristBoat", 6},
                                         BoatRow{"vehicles/SportFishingBoat/SportFishingBoat", 12},
                                         BoatRow{"vehicles/Yacht/Yacht", 11},
                                         BoatRow{"vehicles/Frigate/Frigate", 6}),
                         [](const auto& row) { return VehicleName(row.param.path); });
}  // namespace
