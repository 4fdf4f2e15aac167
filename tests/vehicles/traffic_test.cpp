// Cars that find their way along streets by the cells alone.
#include "mobs/human_mob.h"
#include "player/player.h"
#include "tests/voxel/world.h"
#include "tests/worlds/play.h"
#include "vehicles/traffic/car_mob.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

/// From above: '#' is street, as wide and as long as two cells.
struct Plan {
  const char* name;
  std::vector<std::string> rows;
  bool hasTwoLanes = true;
};
void PrintTo(const Plan& plan, std::ostream* out) { *out << plan.name; }

struct Streets : VoxelTest, testing::WithParamInterface<Plan> {
  static constexpr int Street = 1, Line = 2, Corner = -24;
  Streets() {
    Engine::usefulIDs.roadBlockID = Street;
    Engine::usefulIDs.roadLineBlockID = Line;
    Enter({0, 0, 0});
    Pass(0.5);
    const auto& rows = GetParam().rows;
    for (int z = 0; z < 2 * int(rows.size()); ++z)
      for (int x = 0; x < 2 * int(rows[z / 2].size()); ++x)
        if (rows[z / 2][x / 2] == '#') Put(Corner + x, -1, Corner + z, x % 4 ? Street : Line);
  }
  static bool IsStreet(vec3 place) {
    return CarNavigator::StreetAt(Index(glm::round(place - engine::Up * 0.5f))).has_value();
  }
};

TEST_P(Streets, ACarNeverLeavesThemNorStands) {
  std::optional<CarNavigator> car(std::in_place);
  for (int x = Corner; x < 24 && !car->Enter({x, -1, 0}); ++x) {
  }
  std::set<std::pair<int, int>> seen;
  float onItsSide = 0, straight = 0;
  for (int second = 0; second < 400; ++second) {
    const vec3 before = car->place();
    for (int step = 0; step < 50; ++step) {
      const vec3 ahead = car->ahead();
      if (car->crossing()) car->isLetIn = true;
      car->Drive(0.08f, 0.02f);
      ASSERT_TRUE(IsStreet(car->place())) << car->place().x << " " << car->place().z;
      ASSERT_GT(glm::dot(ahead, car->ahead()), std::cos(glm::radians(3.1f))) << "a jerk";
      if (glm::dot(ahead, car->ahead()) < 0.99999f) continue;
      const vec3 right = glm::cross(engine::Up, ahead);
      ++straight;
      onItsSide += !IsStreet(car->place() + right * 3.0f) && IsStreet(car->place() - right * 3.0f);
    }
    EXPECT_GT(glm::distance(before, car->place()), 0.4f);
    seen.emplace(int(car->place().x) / 8, int(car->place().z) / 8);
  }
  EXPECT_GE(seen.size(), 4u) << "it gets about";
  if (GetParam().hasTwoLanes) {
    EXPECT_GT(onItsSide / straight, 0.7f);
  }
}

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

/// In the whole game, on the street beside which the first world begins.
struct Traffic : Play::GameTest {
  Traffic() {
    Play::Do("go -30 60 78");
    for (int i = 0; i < 60 && !car; ++i) {
      Play::Pass(1);
      for (CarMob* one : engine::FindAll<CarMob>())
        if (std::abs(one->way().ahead().z) > 0.99f && std::abs(one->way().place().z - 78) < 30)
          car = one;
    }
  }
  static vec3 PlaceOf(const CarMob& car) { return car.way().place(); }
  engine::Ref<CarMob> car;
};

TEST_F(Traffic, StopsForThePlayerAndGoesOn) {
  ASSERT_TRUE(car);
  const vec3 before = PlaceOf(*car) + car->way().ahead() * 7.0f;
  Player::get()->SetDown(before + engine::Up);
  Play::Pass(4);
  const vec3 there = PlaceOf(*car);
  Play::Pass(3);
  EXPECT_EQ(PlaceOf(*car), there);
  EXPECT_GT(glm::distance(Player::get()->Feet(), there), 1.5f);
  EXPECT_LT(glm::distance(Player::get()->Feet(), before), 1) << "he isn't pushed";
  Player::get()->SetDown(before + vec3(7, 1, 0));
  Play::Pass(3);
  EXPECT_GT(glm::distance(PlaceOf(*car), there), 4);
}

TEST_F(Traffic, ATakenCarIsThePlayersAndItsDriverIsWell) {
  ASSERT_TRUE(car);
  auto* vehicle = car->Owner().Get<VehicleController>();
  const vec3 before = PlaceOf(*car);
  const std::string kind = car->Owner().Name();
  vehicle->VehicleActivate();
  Play::Pass(1);
  EXPECT_FALSE(car);
  EXPECT_EQ(VehicleController::Driven(), vehicle);
  EXPECT_TRUE(std::ranges::any_of(engine::FindAll<HumanMob>(), [&](const HumanMob* person) {
    return glm::distance(person->groundPosition(), before) < 5;
  }));
  vehicle->StopUsing();
  Play::Pass(1);
  auto isThere = [&] {
    return std::ranges::count_if(engine::FindAll<VehicleController>(), [&](const auto* one) {
      return one->Owner().Name() == kind && !one->Owner().template Get<CarMob>();
    });
  };
  EXPECT_EQ(isThere(), 1);
  Play::Do("go 900 60 900");
  Play::Pass(3);
  EXPECT_EQ(isThere(), 0);
  Play::Do("go -30 60 78");
  Play::Pass(5);
  EXPECT_EQ(isThere(), 1) << "it comes back with its land";
}
}  // namespace
