/*
 * Tests how a convoy moves on rails that exist only in memory, without a running game. A Layout
 * turns a string of steps into cells with rail ends, and its Track() looks them up anew at each
 * call, so a test can change the rails under a train. TrainAt couples the wagons, and Drive moves
 * the train in steps of 0.02 seconds while it measures jumps and gaps. Rails lie 0.5 below the
 * middle of a cell, and cars are 1.7 long, so a blocked train stops with its middle about 0.85
 * before the obstacle.
 */
#include <gtest/gtest.h>

#include <map>
#include <numeric>

#include "vehicles/rails/convoy.h"

using engine::vec3;
using Rails::Convoy, Rails::Ends, Rails::Index;

namespace {
/// Rails laid along a walk that begins at the origin and leads forwards. Its letters are steps: S
/// for straight on, L for left, R for right, U for up and D for down.
struct Layout {
  // A cell can hold several rails. A walk that returns to a cell adds a second pair of ends there,
  // which makes a crossing.
  std::map<Index, std::vector<Ends>> cells;
  Index at{0, 0, 0}, heading{0, 0, 1};

  explicit Layout(const std::string& walk) {
    for (char step : walk) {
      // Taken before the turn, because the rail begins on the side from which the walk came.
      const Index back = heading * -1;
      // From the first heading (0, 0, 1), L leads to (-1, 0, 0) and R to (1, 0, 0).
      if (step == 'L') heading = {-heading.z, 0, heading.x};
      if (step == 'R') heading = {heading.z, 0, -heading.x};
      // A slope belongs to the lower of its two cells. U at (0, 0, 5) has its far end at (0, 1, 1)
      // and goes on in (0, 1, 6). A D there moves down to (0, 0, 6) first and has its near end at
      // (0, 1, -1).
      if (step == 'D') at = at - Index(0, 1, 0);
      const Index up(0, 1, 0);
      cells[at].push_back({step == 'D' ? back + up : back, step == 'U' ? heading + up : heading});
      at = at + heading + (step == 'U' ? up : Index());
    }
  }
  Rails::Track Track() const {
    // Refers to this layout and doesn't copy the cells, so the layout must outlive the track, and
    // later changes to the cells take effect.
    return [this](Index cell) {
      const auto found = cells.find(cell);
      return found == cells.end() ? std::vector<Ends>() : found->second;
    };
  }
};

/// A locomotive, whose middle is at that cell, with wagons behind it. All are 1.7 units long.
Convoy TrainAt(const Rails::Track& track, vec3 cell, int wagons) {
  constexpr float Length = 1.7f;
  const vec3 ground = cell - vec3(0, 0.5f, 0);
  Convoy train(track, {ground, engine::Forward}, {.length = Length});
  for (int i = 1; i <= wagons; ++i) {
    // The track behind the cell must be straight and long enough: with six wagons behind z 12, the
    // middle of the last one is at 12 - 6 * 1.7 = 1.8.
    const vec3 position = ground - vec3(0, 0, Length * i);
    EXPECT_TRUE(train.Couple(track, {.length = Length}, {position, engine::Forward}, 0.1f)) << i;
  }
  return train;
}

struct Trip {
  double distance = 0;                   // how far the locomotive has driven forwards
  float longestJump = 0;                 // the longest move of any car in one step
  float minSpacing = 9, maxSpacing = 0;  // between neighbouring cars
};
Trip Drive(Convoy& train, const Rails::Track& track, float throttle, float seconds) {
  Trip trip;
  const double start = train.Distance();
  auto positions = [&] {
    std::vector<vec3> all;
    for (std::size_t i = 0; i < train.Cars().size(); ++i) all.push_back(train.PoseOf(i).position);
    return all;
  };
  auto before = positions();
  for (int step = 0; step < seconds * 50; ++step) {
    train.Step(track, throttle, 0.02f);
    const auto now = positions();
    for (std::size_t i = 0; i < now.size(); ++i) {
      trip.longestJump = std::max(trip.longestJump, distance(now[i], before[i]));
      // The locomotive has no car in front of it to measure against. Without wagons the spacings
      // keep their first values.
      if (!i) continue;
      trip.minSpacing = std::min(trip.minSpacing, distance(now[i], now[i - 1]));
      trip.maxSpacing = std::max(trip.maxSpacing, distance(now[i], now[i - 1]));
    }
    before = now;
  }
  // Negative after a drive backwards, which is why the loop case multiplies it by the throttle.
  trip.distance = train.Distance() - start;
  return trip;
}
}  // namespace

TEST(Rails, WagonsFollowTheLocomotiveForwardsAndBackwards) {
  const std::string line(14, 'S');
  struct Case {
    const char* name;
    std::string walk;
    bool ends;
  };
  for (const Case& course :
       {Case{"loop", line + "SSSR" + "SSSR" + line + "SSSR" + "SSSR", false},
        Case{"S-curve", line + "RSLSRLRSSLLSSS", true}, Case{"hill", line + "USUSSDSDSS", true},
        Case{"dead end", line + "SSSS", true}}) {
    SCOPED_TRACE(course.name);
    const Layout layout(course.walk);
    const auto track = layout.Track();
    Convoy train = TrainAt(track, {0, 0, 12}, 6);
    for (float throttle : {1, -1, 1}) {
      const Trip trip = Drive(train, track, throttle, 20);
      // At full speed a car moves MaxSpeed * 0.02 in a step, and a quarter more is allowed for.
      EXPECT_LT(trip.longestJump, Convoy::MaxSpeed * 0.02f * 1.25f);
      EXPECT_GT(trip.minSpacing, 0.75f);  // reached in two bends that turn the train round
      EXPECT_LT(trip.maxSpacing, 1.75f);
      if (course.ends) {
        EXPECT_EQ(train.Speed(), 0);
      } else {
        EXPECT_GT(trip.distance * throttle, 60) << "more than once around";
      }
    }
    if (!course.ends) continue;
    // The train stands at the very end of the track now.
    const vec3 end = layout.at.ToVector3() - layout.heading.ToVector3() * 0.5f;
    // With 18 straight cells the track ends at z 17.5 and the locomotive stops near 16.65. As it
    // also lies 0.5 lower than that point, the distance is about 0.99.
    EXPECT_LT(distance(train.PoseOf(0).position, end), 1.2f);
  }
}

TEST(Rails, ATrainBrakesSmoothlyAtTheEndOfTheTrack) {
  const Layout layout(std::string(60, 'S'));
  Convoy train = TrainAt(layout.Track(), {0, 0, 12}, 2);
  float before = 0, maxBraking = 0, maxSpeed = 0;
  for (int step = 0; step < 1000; ++step) {
    train.Step(layout.Track(), 1, 0.02f);
    // Must come before the next line, which overwrites the previous speed.
    maxBraking = std::max(maxBraking, before - train.Speed());
    maxSpeed = std::max(maxSpeed, before = train.Speed());
  }
  EXPECT_FLOAT_EQ(maxSpeed, Convoy::MaxSpeed);
  EXPECT_LT(maxBraking, Convoy::Braking * 0.02f * 2.5f);
  EXPECT_EQ(train.Speed(), 0);
}

TEST(Rails, ATrainWaitsForTrackThatIsNotLoaded) {
  Layout layout(std::string(60, 'S'));
  bool loaded = false;
  const Rails::Track track = [&](Index cell) {
    // Rails from z 32 on are reported as missing until the flag is set. The last known cell ends
    // at 31.5, so the train has to wait there.
    return cell.z >= 32 && !loaded ? std::vector<Ends>() : layout.Track()(cell);
  };
  Convoy train = TrainAt(track, {0, 0, 12}, 2);
  Drive(train, track, 1, 10);
  EXPECT_EQ(train.Speed(), 0);
  EXPECT_NEAR(train.PoseOf(0).position.z, 31.5f - 0.85f, 0.05f);
  loaded = true;
  Drive(train, track, 1, 2);
  EXPECT_GT(train.PoseOf(0).position.z, 33);
}

TEST(Rails, RailsAcrossTheTrackStopATrain) {
  Layout layout("SSSSSSSS");
  const Index last(0, 0, 6);
  // Replaces the straight rail by one that runs sideways. It has no end towards the train, which
  // must stop at the border of the cell at 5.5.
  layout.cells[last] = {{Index(1, 0, 0), Index(-1, 0, 0)}};
  Convoy train = TrainAt(layout.Track(), {0, 0, 2}, 0);
  Drive(train, layout.Track(), 1, 5);
  EXPECT_NEAR(train.PoseOf(0).position.z, 5.5f - 0.85f, 0.05f);
  layout.cells[last].push_back({Index(0, 0, 1), Index(0, 0, -1)});  // a crossing
  Drive(train, layout.Track(), 1, 5);
  EXPECT_GT(train.PoseOf(0).position.z, 6);
}

TEST(Rails, ATrainStaysTogetherWhenASwitchTurnsUnderIt) {
  Layout layout(std::string(30, 'S'));
  Convoy train = TrainAt(layout.Track(), {0, 0, 12}, 4);
  // The cars stand at z 12, 10.3, 8.6, 6.9 and 5.2, so the switch turns under the second wagon.
  // Those behind must still follow straight on and not take the new bend.
  layout.cells[Index(0, 0, 9)] = {{Index(0, 0, -1), Index(1, 0, 0)}};
  EXPECT_GT(Drive(train, layout.Track(), 1, 4).distance, 5);
  for (int i = 0; i < 5; ++i) EXPECT_NEAR(train.PoseOf(i).position.x, 0, 0.001f);
}

TEST(Rails, MissingRailsCutOffTheWagonsBehindThem) {
  Layout layout(std::string(60, 'S'));
  Convoy train = TrainAt(layout.Track(), {0, 0, 14}, 6);
  Drive(train, layout.Track(), 1, 1);
  // The hole is made under the second wagon, so the first lost car is the third or the fourth one.
  const int hole = engine::RoundToInt(train.PoseOf(2).position.z);
  layout.cells.erase(Index(0, 0, hole));
  const std::size_t lost = train.FirstLost(layout.Track());
  ASSERT_GE(lost, 3u);
  ASSERT_LE(lost, 4u);
  // The train has seven cars with its locomotive, and those from the lost one on leave it.
  EXPECT_EQ(train.CutOff(lost).size(), 7 - lost);
  EXPECT_GT(Drive(train, layout.Track(), 1, 4).distance, 10);  // the wagon above the hole gets out
  // The number of cars as the result means that none is lost.
  EXPECT_EQ(train.FirstLost(layout.Track()), train.Cars().size());
  Drive(train, layout.Track(), -1, 20);
  EXPECT_NEAR(train.PoseOf(lost - 1).position.z, hole + 0.5f + 0.85f,
              0.05f);  // the train stops before the hole
}

TEST(Rails, ATrainStopsBeforeOtherTrainsAndItsOwnWagons) {
  const Layout line(std::string(60, 'S'));
  Convoy train = TrainAt(line.Track(), {0, 0, 12}, 2);
  // The first position lies on the track and stops the train's front at z 30. The second is nearer
  // but one unit to the side, and must be ignored.
  const std::vector<vec3> others{{0, -0.5f, 30}, {1, -0.5f, 20}};  // the second is on another track
  for (int step = 0; step < 500; ++step) train.Step(line.Track(), 1, 0.02f, others);
  EXPECT_NEAR(train.PoseOf(0).position.z, 30 - 0.85f, 0.05f);

  // The last wagons still stand on the crossing to which the locomotive returns.
  const Layout knot(std::string(12, 'S') + "SRSRSRSS");
  Convoy long_ = TrainAt(knot.Track(), {0, 0, 10}, 5);
  Drive(long_, knot.Track(), 1, 10);
  EXPECT_EQ(long_.Speed(), 0);
}

TEST(Rails, WagonsCoupleOnlyWhereTheyTouchTheTrain) {
  const Layout layout(std::string(30, 'S'));
  const auto track = layout.Track();
  Convoy train = TrainAt(track, {0, 0, 12}, 0);
  // Behind the locomotive at z 12 the exact place is 12 - 1.7 = 10.3. With a tolerance of 0.3, z
  // 9.5 is too far off, while 10.1 is near enough.
  const Convoy::Car wagon{.length = 1.7f};
  EXPECT_FALSE(train.Couple(track, wagon, {{0, -0.5f, 9.5f}, engine::Forward}, 0.3f)) << "too far";
  EXPECT_FALSE(train.Couple(track, wagon, {{1, -0.5f, 10.3f}, engine::Forward}, 0.3f)) << "beside";
  EXPECT_TRUE(train.Couple(track, wagon, {{0, -0.5f, 10.1f}, -engine::Forward}, 0.3f));
  EXPECT_NEAR(train.PoseOf(1).position.z, 10.1f, 0.001f) << "coupling doesn't move the wagon";
  EXPECT_LT(train.PoseOf(1).forward.z, -0.9f) << "coupling doesn't turn the wagon";
  Drive(train, track, 1, 3);
  // The gap of 0.2 that was left by coupling closes while the train drives.
  EXPECT_NEAR(distance(train.PoseOf(0).position, train.PoseOf(1).position), 1.7f, 0.001f);
}
