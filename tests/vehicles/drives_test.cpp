// Drives every land vehicle over the same courses. A new vehicle is a row of the table at the end.
#include <random>

#include "engine/bodies/capsule_mover.h"
#include "player/movement/places.h"
#include "tests/vehicles/driving.h"
#include "tests/vehicles/vehicle_name.h"
#include "voxel/core/standing.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

struct Row {
  const char* path;
  float speed;  // the vehicle reaches at least this speed, and at most half as much again
  float bend;   // the maximum radius of its narrowest turn at that speed, in units
};
void PrintTo(const Row& row, std::ostream* out) { *out << row.path; }

struct LandVehicles : DrivingTest, testing::WithParamInterface<Row> {
  /// Puts the vehicle onto the ground, facing along z, with the player at the wheel.
  void Start(vec3 ground) { DrivingTest::Start(GetParam().path, ground + vec3(0, 1.5f, 0)); }
  // An Up().y of 0.9 allows the vehicle to lean by about 25 degrees.
  bool Upright() const { return vehicle->Owner().Up().y > 0.9f; }
};

TEST_P(LandVehicles, ReachTheirExpectedSpeedAndTurn) {
  Start({0, 0, -40});
  Go(3, 1);
  EXPECT_GT(Speed(), GetParam().speed);
  EXPECT_LT(Speed(), GetParam().speed * 1.5f);
  EXPECT_NEAR(At().x, 0, 0.5f) << "straight on";
  const vec3 before = vehicle->Owner().Forward();
  Go(0.8f, 1, 1);
  // The dot product of two unit vectors is the cosine of the angle between them, so this is in
  // radians and without a sign. The check of Forward().x tells left from right.
  const float turned = std::acos(glm::dot(before, vehicle->Owner().Forward()));
  EXPECT_GT(vehicle->Owner().Forward().x, 0) << "to the right";
  // The length of an arc divided by its angle is its radius: 12 units a second for 0.8 seconds and
  // a turn of 1.2 radians give 9.6 / 1.2 = 8.
  EXPECT_LT(Speed() * 0.8f / turned, GetParam().bend);
  EXPECT_TRUE(Upright());
  Go(1.5f, -1);
  Go(1, 0);
  EXPECT_LT(Speed(), 2);
}

TEST_P(LandVehicles, DriveOverStepsAndLandOnTheirWheels) {
  // Step 0 starts at z = -10 and the others follow one by one from z = 5 to z = 9. All of them end
  // at z = 14, which leaves a drop of six blocks there.
  for (int step = 0; step < 6; ++step)  // one single step, then stairs
    Fill({-3, step, step == 0 ? -10 : 4 + step}, {3, step, 14}, Ground);
  Start({0, 0, -25});
  Go(2.3f, 1);
  EXPECT_GT(At().z, -9);
  EXPECT_GT(At().y, 1.5f);
  // The top of the last step is at y = 5.5. The height is sampled on the way, because the vehicle
  // is down again when the loop ends.
  float highest = 0;
  for (int i = 0; i < 60 && At().z < 25; ++i) {
    Go(0.1f, 1);
    highest = std::max(highest, At().y);
  }
  EXPECT_GT(highest, 6.5f);
  EXPECT_GT(At().z, 15) << "it drove off the cliff of six blocks";
  Go(1, 0);
  EXPECT_TRUE(Upright()) << "it landed on its wheels";
  // Landing upright isn't enough: the vehicle must still be able to drive on.
  const float z = At().z;
  Go(1, 1);
  EXPECT_GT(At().z, z + 3);
}

TEST_P(LandVehicles, GoStraightUpASlopeThatTheyMeetAtAnAngle) {
  // Each step is one block high and two deep, and the slope is wide because the vehicle crosses it
  // at an angle. At 30 degrees, the 33 units from z = -28 to z = 5 take it about 19 units
  // sideways, from x = -10 to x = 9.
  for (int step = 0; step < 8; ++step)
    Fill({-15, step, 2 * step - 8}, {25, step, 2 * step - 7}, Ground);
  Start({-10, 0, -28});
  vehicle->Owner().SetAngles({0, 30, 0});
  const vec3 before = vehicle->Owner().Forward();
  float turned = 0;
  for (int i = 0; i < 300 && At().z < 5; ++i) {
    Go(0.02f, 1);
    const vec3 now = vehicle->Owner().Forward();
    // The largest deviation on the way counts, so a vehicle that swerves and comes back is noticed
    // too. The headings stay near 30 degrees, far from the jump of atan2 at 180.
    turned = std::max(turned, std::abs(std::atan2(now.x, now.z) - std::atan2(before.x, before.z)));
  }
  EXPECT_GE(At().z, 5);
  EXPECT_LT(glm::degrees(turned), 15);
}

/// Nobody steers the vehicles, which stand in random places on steep hills.
TEST_P(LandVehicles, StayWhereTheyStandInTheHills) {
  // The fixed seed gives the same places and angles in each run, so a failure can be repeated.
  std::mt19937 random(7);
  for (int z = -30; z <= 30; ++z)
    for (int x = -30; x <= 30; ++x)
      Fill({x, 0, z}, {x, int(6 + 4 * std::sin(z * 0.25f) + 3 * std::sin(x * 0.3f + z * 0.1f)), z},
           Ground);
  for (int i = 0; i < 40; ++i) {
    // Positions run from -20 to 19, which leaves at least ten cells of hills around them.
    const int x = int(random() % 40) - 20, z = int(random() % 40) - 20;
    // No column is higher than 6 + 4 + 3 = 13, so the vehicle starts clear of the ground and drops
    // onto it.
    Start({x, 16, z});
    vehicle->Owner().SetAngles({0, float(random() % 360), 0});
    Go(2, 0);
    const vec3 driven = At();
    Go(5, 0);
    EXPECT_LT(glm::distance(At(), driven), 0.7f) << "driven, at " << x << " " << z;
    vehicle->StopUsing();
    Go(1, 0);
    const vec3 parked = At();
    Go(5, 0);
    // Multiplying by (1, 0, 1) drops the height, so settling when the driver leaves doesn't count
    // as sliding.
    EXPECT_LT(glm::distance(At() * vec3(1, 0, 1), driven * vec3(1, 0, 1)), 0.5f) << x << " " << z;
    EXPECT_LT(glm::distance(At(), parked), 1) << "left at " << x << " " << z;
    EXPECT_GT(vehicle->Owner().Up().y, 0.7f) << x << " " << z;
    // The next round starts a new vehicle, so this one has to go first, and a moment passes for
    // that.
    vehicle->OnVehicleDestroy();
    Pass(0.1);
  }
}

TEST_P(LandVehicles, SlipPastATrunkWithoutClimbingIt) {
  for (const float yaw : {-40.0f, -20.0f, 15.0f, 30.0f}) {
    Start({0, 0, -20});
    vehicle->Owner().SetAngles({0, yaw, 0});
    // The trunk takes a whole cell, so rounding shifts it a little off the vehicle's line,
    // differently for each angle. At 15 degrees from (0, -20), the point (2.07, -12.27) becomes
    // the cell (2, -12).
    const vec3 forward = vehicle->Owner().Forward(), trunk = glm::round(At() + forward * 8.0f);
    Fill({int(trunk.x), 0, int(trunk.z)}, {int(trunk.x), 5, int(trunk.z)}, Ground);
    const vec3 start = At();
    float leastUpright = 1;
    for (int i = 0; i < 200; ++i) {
      Go(0.02f, 1);
      leastUpright = std::min(leastUpright, vehicle->Owner().Up().y);
    }
    // The trunk is 8 units away, so 12 units along the first direction mean that the vehicle got
    // past it.
    EXPECT_GT(glm::dot(At() - start, forward), 12) << yaw;
    EXPECT_GT(leastUpright, 0.8f) << yaw;
    // This allows a deviation of about 8 degrees from the first direction.
    EXPECT_GT(glm::dot(vehicle->Owner().Forward(), forward), 0.99f) << yaw;
    // The trunk is cleared again so that it isn't in the way of the next angle.
    Fill({int(trunk.x), 0, int(trunk.z)}, {int(trunk.x), 5, int(trunk.z)}, 0);
    vehicle->OnVehicleDestroy();
    Pass(0.1);
  }
}

TEST_P(LandVehicles, StairsDontStickIntoTheVisibleBody) {
  for (int step = 0; step < 8; ++step) Fill({-4, step, 2 * step}, {4, step, 40}, Ground);
  Start({0, 0, -12});
  const engine::Object& body = *vehicle->Owner().Find("chassis");
  int frames = 0, sunk = 0;
  // A frame counts as sunk if one or more of three points along the underside of the chassis are
  // in a solid cell. The limit of 500 frames ends the loop for a vehicle that gets stuck on the
  // stairs.
  for (; At().z < 14 && frames < 500; ++frames) {
    Go(0.02f, 1);
    sunk += std::ranges::any_of(std::array{-0.8f, 0.0f, 0.8f}, [&](float z) {
      return Standing::IsSolid(body.ToWorld({0, -0.6f, z}));
    });
  }
  ASSERT_LT(frames, 500);
  // Short dips are allowed in fewer than a tenth of the frames. The division is of whole numbers:
  // 95 frames allow 8.
  EXPECT_LT(sunk, frames / 10);
}

TEST_P(LandVehicles, FloatSlowlyOverWater) {
  // The water replaces three layers of the ground, from z = -20 to z = 0. The vehicle is still on
  // it when the speed is checked, so the limits are those for floating.
  Fill({-4, -3, -20}, {4, -1, 0}, Water);
  Start({0, 0, -27});
  Go(3, 1);
  EXPECT_GT(At().y, 0) << "it floats";
  EXPECT_LT(Speed(), 4.6f);
  EXPECT_GT(Speed(), 2);
  Go(8, 1);
  EXPECT_GT(At().z, 2) << "it drives out of the water";

  // The vehicle is put back over the water, this time without a driver.
  vehicle->Owner().SetPosition({0, 1.5f, -10});
  vehicle->StopUsing();
  Go(3, 0);
  EXPECT_GT(At().y, -1) << "a parked vehicle floats";
}

TEST_P(LandVehicles, FallWhenTheGroundIsDugAway) {
  Start({0, 0, 0});
  vehicle->StopUsing();
  // The vehicle has been parked and still for some time when the ground goes, so it must notice
  // the change by itself.
  Go(5, 0);
  Fill({-3, -3, -3}, {3, -1, 3}, 0);
  Go(2, 0);
  EXPECT_LT(At().y, -1);
}

TEST_P(LandVehicles, StandUprightWhenParked) {
  Start({0, 0, -20});
  Go(2, 1);
  // The driver leaves in the middle of a bend, while the chassis may still be leaning.
  Go(0.6f, 1, 1);
  vehicle->StopUsing();
  Go(4, 0);
  EXPECT_GT(vehicle->Owner().Find("chassis")->Up().y, 0.9999f)
      << "the chassis no longer leans into the bend";
  vehicle->Owner().SetAngles({0, 0, 175});
  Go(4, 0);
  EXPECT_TRUE(Upright());
}

TEST_P(LandVehicles, SlideOffTheRoofOfAnotherVehicle) {
  auto* other = engine::Instantiate("vehicles/Car/Car");
  other->SetPosition({0, 0.5f, 0});
  Pass(1);
  Start({0, 3, 0});
  // The vehicle was dropped onto the parked car and has to get off it under its own power.
  Go(4, 1);
  EXPECT_GT(At().z, 5);
}

TEST_P(LandVehicles, StopAtAWallAndTurnUprightWhenOverturned) {
  Fill({-12, 0, 0}, {12, 3, 1}, Ground);
  Start({0, 0, -20});
  Go(5, 1);
  EXPECT_LT(At().z, -0.5f);
  // The wall is four blocks high, so a vehicle that climbed it would be above this.
  EXPECT_LT(At().y, 3);
  Go(1.5f, -1);
  EXPECT_LT(At().z, -3);

  vehicle->Owner().SetAngles({0, 0, 175});  // the vehicle lies on its roof
  Go(4, 0);
  EXPECT_TRUE(Upright());
  EXPECT_GT(At().y, 0);
}

/// The hills are like those of generated landscapes: steps of one block up and down, and some of
/// two.
TEST_P(LandVehicles, CrossHills) {
  for (int z = -35; z < 45; ++z)
    for (int x = -8; x <= 8; ++x) {
      // The sum lies between -1.2 and 6.2, so columns are at most six blocks high, and where it
      // isn't positive the ground stays as it is.
      const int height =
          int(2.5f + 2.5f * std::sin(z * 0.22f) + 1.2f * std::sin(x * 0.5f + z * 0.1f));
      if (height > 0) Fill({x, 0, z}, {x, height - 1, z}, Ground);
    }
  Start({0, 6, -32});
  float leastUpright = 1;
  for (int i = 0; i < 200 && At().z < 30; ++i) {
    // The further the vehicle is from the middle, the more it should point back: at x = 3 the
    // wanted Forward().x is -0.3. If it drives straight ahead then, the steering is -0.3 * 1.5 =
    // -0.45, to the left.
    const float heading = std::clamp(-At().x * 0.1f, -0.5f, 0.5f);  // back to the middle
    Go(0.1f, 1, std::clamp((heading - vehicle->Owner().Forward().x) * 1.5f, -1.0f, 1.0f));
    leastUpright = std::min(leastUpright, vehicle->Owner().Up().y);
  }
  EXPECT_GE(At().z, 28);
  EXPECT_GT(leastUpright, 0.3f);
}

/// The vehicle stands in random positions under a low roof and between walls.
TEST_P(LandVehicles, TheDriverNeverGetsOutIntoABlock) {
  // The seed is fixed, so a failing round, whose number is in the message, comes again in the next
  // run.
  std::mt19937 random(7);
  Fill({-30, 4, -30}, {30, 4, 30}, Ground);  // a roof, so the driver can't get out upwards
  for (int x = -30; x <= 30; ++x)
    for (int z = -30; z <= 30; ++z)
      if (random() % 3 == 0) Fill({x, 0, z}, {x, int(random() % 4), z}, Ground);
  // The first vehicle needs a free space to start in, as the random columns may stand there too.
  Fill({-1, 0, -2}, {1, 3, 2}, 0);
  Start({0, 0, 0});
  const auto* body = player->Get<engine::CapsuleMover>();
  for (int i = 0; i < 100; ++i) {
    const vec3 position(int(random() % 50) - 25, 0.9f, int(random() % 50) - 25);
    // The coordinates are whole numbers already, so the conversion loses nothing, even below zero.
    const Index cell{int(position.x), 0, int(position.z)};
    Fill({cell.x - 1, 0, cell.z - 1}, {cell.x + 1, 2, cell.z + 1}, 0);  // room for the vehicle
    vehicle->Owner().SetPosition(position);
    vehicle->Owner().SetAngles({0, float(random() % 360), 0});
    vehicle->body().SetVelocity(vec3(0));
    // The driver got out in the round before, so he has to get in again. In the first round he is
    // still at the wheel.
    if (!vehicle->isInUse()) vehicle->VehicleActivate();
    // Two frames are enough to take the new position over, and too short for the vehicle to go
    // far.
    engine::Loop::Run(0.04, 0.02);
    vehicle->StopUsing();
    ASSERT_FALSE(VehicleController::Driven());
    const vec3 middle = player->Position();
    // PlaceToStand has to hand back the same point. If it moved him, he would not be standing in a
    // free place.
    ASSERT_EQ(PlaceToStand(middle, *player), middle) << i << ": the driver stands in a block";
    ASSERT_LT(glm::distance(middle, position), 9);
    ASSERT_LT(middle.y, 4);
    ASSERT_TRUE(body->Running());
  }
  // A solid block with a tunnel through it, three cells wide and two high. From any of the seat
  // heights the place found must be on the tunnel's floor, not on top of the block.
  Fill({-9, 0, -9}, {9, 9, 9}, Ground);
  Fill({-1, 0, -8}, {1, 1, 8}, 0);
  for (float seat = 0.1f; seat < 1.4f; seat += 0.1f)
    EXPECT_LT(PlaceToStand({0, seat, 0}, *player).y, 1) << "out of a tunnel, from " << seat;
}

TEST_F(DrivingTest, TanksDriveThroughTreesButNotThroughWallsOfTrunks) {
  constexpr int Trunk = 1, Leaves = 20;
  for (const int block : {Trunk, Leaves})
    Engine::GetVoxelType(std::uint16_t(block)).blockCategory = Category::organic;
  // The first row of trunks is seven cells wide and has leaves on top, and two layers of leaves
  // follow it. The tank must break through these. The row at z = 25 is nineteen cells wide and
  // bare, and must stop it.
  Fill({-3, 0, 6}, {3, 3, 6}, Trunk);
  Fill({-3, 4, 5}, {3, 4, 7}, Leaves);
  Fill({-3, 0, 9}, {3, 3, 10}, Leaves);
  Fill({-9, 0, 25}, {9, 3, 25}, Trunk);
  Start("vehicles/Tank/Tank", {0, 1.5f, -2});
  Go(6, 1);
  EXPECT_GT(At().z, 20);
  EXPECT_LT(At().z, 25);
}

INSTANTIATE_TEST_SUITE_P(All, LandVehicles,
                         testing::Values(Row{"vehicles/Car/Car", 11, 10},
                                         Row{"vehicles/Motorbike/Motorbike", 13, 12},
                                         Row{"vehicles/Tank/Tank", 9, 10}),
                         [](const auto& row) { return VehicleName(row.param.path); });
}  // namespace
