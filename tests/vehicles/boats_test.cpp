#include "tests/vehicles/driving.h"
#include "tests/vehicles/vehicle_name.h"

namespace {
using engine::vec3;

struct BoatRow {
  const char* path;
  float speed;  // it reaches at least
};
void PrintTo(const BoatRow& row, std::ostream* out) { *out << row.path; }

/// The sea is four deep, and its surface is at -0.5.
struct Boats : DrivingTest, testing::WithParamInterface<BoatRow> {
  Boats() {
    Fill({-30, -4, -40}, {30, -1, 40}, Water);
    Start(GetParam().path, {0, 0.6f, -30});
  }
};

TEST_P(Boats, SailAndTurn) {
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
  Go(2, -1);
  Go(1, 0);
  EXPECT_LT(Speed(), 2);
}

TEST_P(Boats, StopAtTheShoreAndGetAwayFromIt) {
  Fill({-30, -4, -5}, {30, -1, 30}, Ground);
  Go(6, 1);
  EXPECT_LT(At().z, -5);
  EXPECT_LT(At().y, 0.3f);
  Go(1, 1, 1);  // along it
  Go(2, -1);
  EXPECT_LT(At().z, -8);
}

TEST_P(Boats, ComeBackToTheWaterFromLand) {
  Fill({-30, -4, -10}, {30, -1, 30}, Ground);
  vehicle->Owner().SetPosition({0, 1, -6});
  Go(4, 0);
  EXPECT_LT(At().z, -10);
  EXPECT_NEAR(At().y, -0.5f, 0.3f);
}

TEST_P(Boats, FloatWhileNobodyIsAboard) {
  vehicle->StopUsing();
  const vec3 before = At();
  Go(20, 0);
  EXPECT_LT(glm::distance(before, At()), 1);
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
