// Cars that find their way along streets by the cells alone.
#include "tests/voxel/world.h"
#include "vehicles/traffic/car_navigator.h"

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
    Of, Streets,
    testing::Values(
        Plan{"a ring",
             {"########################", "########################", "########################",
              "########################", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "####................####",
              "####................####", "####................####", "########################",
              "########################", "########################", "########################"}},
        Plan{"a cross with four ends",
             {"..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "########################", "########################",
              "########################", "########################", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####..........",
              "..........####..........", "..........####..........", "..........####.........."}},
        Plan{"a narrow one aslant",
             {"........................", "........................", "........................",
              "........................", "........................", "........................",
              "........................", "########................", "###########.............",
              "..###########...........", ".....############.......", "........################",
              "...........#############", ".............###########"},
             false}));
}  // namespace
