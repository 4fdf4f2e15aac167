// Traffic cars, which find their way by reading the road blocks around them.
#include "mobs/human_mob.h"
#include "player/player.h"
#include "tests/voxel/world.h"
#include "tests/worlds/play.h"
#include "vehicles/traffic/car_mob.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

/// A street plan from above. Each '#' is a square of two by two road cells.
struct Plan {
  const char* name;
  std::vector<std::string> rows;
  // Turns off only the check for the right lane. The car must still stay on the street and keep
  // moving.
  bool hasTwoLanes = true;
};
// GoogleTest finds this by its name and also builds the names of the tests from it, so a plan's
// name may hold only letters, digits and underscores.
void PrintTo(const Plan& plan, std::ostream* out) { *out << plan.name; }

struct Streets : VoxelTest, testing::WithParamInterface<Plan> {
  // A plan 24 characters wide covers 48 cells, from -24 to 23, and so lies around the origin.
  static constexpr int Street = 1, Line = 2, Corner = -24;
  Streets() {
    // The navigator knows a street by these shared ids, so they must be set before the car looks
    // for its way.
    Engine::usefulIDs.roadBlockID = Street;
    Engine::usefulIDs.roadLineBlockID = Line;
    Enter({0, 0, 0});
    Pass(0.5);
    const auto& rows = GetParam().rows;
    // Halving the indices makes each character two cells wide and deep. Every fourth column gets
    // the line block, so the car has to accept both kinds as street.
    for (int z = 0; z < 2 * int(rows.size()); ++z)
      for (int x = 0; x < 2 * int(rows[z / 2].size()); ++x)
        if (rows[z / 2][x / 2] == '#') Put(Corner + x, -1, Corner + z, x % 4 ? Street : Line);
  }
  static bool IsStreet(vec3 position) {
    // The street blocks are at y -1 and their tops at -0.5, so half a unit below a car's position
    // lies the middle of the block that carries it.
    return CarNavigator::StreetAt(Index(glm::round(position - engine::Up * 0.5f))).has_value();
  }
};

TEST_P(Streets, ACarNeverLeavesTheStreetOrStops) {
  std::optional<CarNavigator> car(std::in_place);
  // Tries the cells along z 0 from the left until the car can enter one. The loop needs no body,
  // as Enter does the work in the condition.
  for (int x = Corner; x < 24 && !car->Enter({x, -1, 0}); ++x) {
  }
  std::set<std::pair<int, int>> visited;
  float inRightLane = 0, straight = 0;
  for (int second = 0; second < 400; ++second) {
    const vec3 before = car->position();
    for (int step = 0; step < 50; ++step) {
      const vec3 forward = car->forward();
      // Nothing else in this test gives the car leave to enter a crossing, so it is granted here
      // as soon as one comes up.
      if (car->crossing()) car->isLetIn = true;
      car->Drive(0.08f, 0.02f);
      ASSERT_TRUE(IsStreet(car->position())) << car->position().x << " " << car->position().z;
      // A step lasts 0.02 seconds, so 3.1 degrees for each step allow about 155 degrees in a
      // second.
      ASSERT_GT(glm::dot(forward, car->forward()), std::cos(glm::radians(3.1f)))
          << "the car turned too fast";
      // Only steps that turn by less than about a quarter of a degree count for the lane, because
      // a car in a bend says nothing about it.
      if (glm::dot(forward, car->forward()) < 0.99999f) continue;
      const vec3 right = glm::cross(engine::Up, forward);
      ++straight;
      // On a street eight cells wide, a car two cells from the right edge has no street three
      // units to its right but still has some three units to its left. In the middle or in the
      // left lane both points are on the street, and the step doesn't count.
      inRightLane +=
          !IsStreet(car->position() + right * 3.0f) && IsStreet(car->position() - right * 3.0f);
    }
    // Checked for each second, so a car that waits in a dead end or turns on the spot for too long
    // fails here.
    EXPECT_GT(glm::distance(before, car->position()), 0.4f);
    // Squares of eight by eight units. The car must come through at least four different ones,
    // which going to and fro in one place wouldn't reach.
    visited.emplace(int(car->position().x) / 8, int(car->position().z) / 8);
  }
  EXPECT_GE(visited.size(), 4u) << "the car drives around";
  if (GetParam().hasTwoLanes) {
    EXPECT_GT(inRightLane / straight, 0.7f);
  }
}

// The ring has bends but no end, the cross makes the car turn round in dead ends and choose at a
// crossing, and the diagonal has many small corners and little width.
INSTANTIATE_TEST_SUITE_P(
    Plans, Streets,
    testing::Values(
        Plan{"Ring",
             {"########################", "########################", "########################",
              "########################", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "########################",
              "########################", "########################", "########################"}},
        Plan{"CrossWithFourDeadEnds",
             {"..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "########################", "########################",
              "########################", "########################", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####.........."}},
        Plan{"NarrowDiagonal",
             {"........................", "........................", "........................",
              "........................", "........................", "........................",
              "........................", "########................", "###########.............",
              "..###########...........", ".....############.......", "........################",
              "...........#############", ".............###########"},
             false}),
    testing::PrintToStringParamName());

/// Traffic in the running game, on the street beside the start of the first world.
struct Traffic : Play::GameTest {
  // Waits up to 60 seconds for a car that drives along the z axis near z 78. If none comes, the
  // reference stays empty, so each test must check it first.
  Traffic() {
    Play::Do("go -30 60 78");
    for (int i = 0; i < 60 && !car; ++i) {
      Play::Pass(1);
      for (CarMob* candidate : engine::FindAll<CarMob>())
        if (std::abs(candidate->navigator().forward().z) > 0.99f &&
            std::abs(candidate->navigator().position().z - 78) < 30)
          car = candidate;
    }
  }
  static vec3 PositionOf(const CarMob& car) { return car.navigator().position(); }
  // Becomes empty when the CarMob is gone, as after a hijacking, so it can be tested even then.
  engine::Ref<CarMob> car;
};

TEST_F(Traffic, ACarStopsForThePlayerAndDrivesOn) {
  ASSERT_TRUE(car);
  // Seven units leave the car some way to brake.
  const vec3 inFront = PositionOf(*car) + car->navigator().forward() * 7.0f;
  Player::get()->SetDown(inFront + engine::Up);
  Play::Pass(4);
  const vec3 stop = PositionOf(*car);
  Play::Pass(3);
  // Compared exactly: a car that still crept forwards would fail.
  EXPECT_EQ(PositionOf(*car), stop);
  EXPECT_GT(glm::distance(Player::get()->Feet(), stop), 1.5f);
  EXPECT_LT(glm::distance(Player::get()->Feet(), inFront), 1) << "the player isn't pushed";
  // The car drives along z, so seven units along x take the player out of its way.
  Player::get()->SetDown(inFront + vec3(7, 1, 0));
  Play::Pass(3);
  EXPECT_GT(glm::distance(PositionOf(*car), stop), 4);
}

TEST_F(Traffic, AHijackedCarIsStoredAndItsDriverGetsOut) {
  ASSERT_TRUE(car);
  // Fetched while the car is still traffic. Entering it ends the CarMob, and the reference can't
  // lead to the vehicle any more.
  auto* vehicle = car->Owner().Get<VehicleController>();
  const vec3 before = PositionOf(*car);
  const std::string kind = car->Owner().Name();
  vehicle->VehicleActivate();
  Play::Pass(1);
  EXPECT_FALSE(car);
  EXPECT_EQ(VehicleController::Driven(), vehicle);
  // The driver must appear on foot within five units of the place where the car was taken.
  EXPECT_TRUE(std::ranges::any_of(engine::FindAll<HumanMob>(), [&](const HumanMob* person) {
    return glm::distance(person->groundPosition(), before) < 5;
  }));
  vehicle->StopUsing();
  Play::Pass(1);
  // Counts vehicles of the same name that aren't traffic, so other cars of this kind that drive
  // past don't matter.
  auto countParked = [&] {
    return std::ranges::count_if(engine::FindAll<VehicleController>(), [&](const auto* parked) {
      return parked->Owner().Name() == kind && !parked->Owner().template Get<CarMob>();
    });
  };
  EXPECT_EQ(countParked(), 1);
  // Far away the car must be unloaded with its chunk. A count of one after the return shows that
  // it was stored, and stored once.
  Play::Do("go 900 60 900");
  Play::Pass(3);
  EXPECT_EQ(countParked(), 0);
  Play::Do("go -30 60 78");
  Play::Pass(5);
  EXPECT_EQ(countParked(), 1) << "the car is loaded with its chunk";
}
}  // namespace
