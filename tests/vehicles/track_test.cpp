#include <gtest/gtest.h>

#include <map>
#include <numeric>

#include "vehicles/rails/convoy.h"

using engine::vec3;
using Rails::Convoy, Rails::Ends, Rails::Index;

namespace {
/// Rails that were laid by walking from the origin to the front: Straight on, Left, Right, Up,
/// Down.
struct Layout {
  std::map<Index, std::vector<Ends>> cells;
  Index at{0, 0, 0}, heading{0, 0, 1};

  explicit Layout(const std::string& walk) {
    for (char step : walk) {
      const Index back = heading * -1;
      if (step == 'L') heading = {-heading.z, 0, heading.x};
      if (step == 'R') heading = {heading.z, 0, -heading.x};
      if (step == 'D') at = at - Index(0, 1, 0);
      const Index up(0, 1, 0);
      cells[at].push_back({step == 'D' ? back + up : back, step == 'U' ? heading + up : heading});
      at = at + heading + (step == 'U' ? up : Index());
    }
  }
  Rails::Track Track() const {
    return [this](Index cell) {
      const auto found = cells.find(cell);
      return found == cells.end() ? std::vector<Ends>() : found->second;
    };
  }
};

/// An engine and so many wagons, each 1.7 long; the engine's middle is at that cell.
Convoy TrainAt(const Rails::Track& track, vec3 cell, int wagons) {
  constexpr float Length = 1.7f;
  const vec3 ground = cell - vec3(0, 0.5f, 0);
  Convoy train(track, {ground, engine::Forward}, {.length = Length});
  for (int i = 1; i <= wagons; ++i) {
    const vec3 place = ground - vec3(0, 0, Length * i);
    EXPECT_TRUE(train.Couple(track, {.length = Length}, {place, engine::Forward}, 0.1f)) << i;
  }
  return train;
}

struct Trip {
  double way = 0;             // of the engine, forward
  float longestJump = 0;      // of any car in one step
  float least = 9, most = 0;  // distance of neighbours
};
Trip Drive(Convoy& train, const Rails::Track& track, float wish, float seconds) {
  Trip run;
  const double start = train.Distance();
  auto places = [&] {
    std::vector<vec3> all;
    for (std::size_t i = 0; i < train.Cars().size(); ++i) all.push_back(train.PoseOf(i).position);
    return all;
  };
  auto before = places();
  for (int step = 0; step < seconds * 50; ++step) {
    train.Step(track, wish, 0.02f);
    const auto now = places();
    for (std::size_t i = 0; i < now.size(); ++i) {
      run.longestJump = std::max(run.longestJump, distance(now[i], before[i]));
      if (!i) continue;
      run.least = std::min(run.least, distance(now[i], now[i - 1]));
      run.most = std::max(run.most, distance(now[i], now[i - 1]));
    }
    before = now;
  }
  run.way = train.Distance() - start;
  return run;
}
}  // namespace

TEST(Rails, SixWagonsFollowTheirEngineBothWays) {
  const std::string far(14, 'S');
  struct Case {
    const char* name;
    std::string walk;
    bool ends;
  };
  for (const Case& way :
       {Case{"loop", far + "SSSR" + "SSSR" + far + "SSSR" + "SSSR", false},
        Case{"S-curve", far + "RSLSRLRSSLLSSS", true}, Case{"hill", far + "USUSSDSDSS", true},
        Case{"dead end", far + "SSSS", true}}) {
    SCOPED_TRACE(way.name);
    const Layout layout(way.walk);
    const auto track = layout.Track();
    Convoy train = TrainAt(track, {0, 0, 12}, 6);
    for (float wish : {1, -1, 1}) {
      const Trip run = Drive(train, track, wish, 20);
      EXPECT_LT(run.longestJump, Convoy::Fastest * 0.02f * 1.25f);
      EXPECT_GT(run.least, 0.75f);  // where two bends turn it back
      EXPECT_LT(run.most, 1.75f);
      if (way.ends) {
        EXPECT_EQ(train.Speed(), 0);
      } else {
        EXPECT_GT(run.way * wish, 60) << "more than once around";
      }
    }
    if (!way.ends) continue;
    // It stands at the very end of the track now, with its bumper over the last piece's edge.
    const vec3 end = layout.at.ToVector3() - layout.heading.ToVector3() * 0.5f;
    EXPECT_LT(distance(train.PoseOf(0).position, end), 1.2f);
  }
}

TEST(Rails, AStopIsSoft) {
  const Layout layout(std::string(60, 'S'));
  Convoy train = TrainAt(layout.Track(), {0, 0, 12}, 2);
  float before = 0, hardest = 0, fastest = 0;
  for (int step = 0; step < 1000; ++step) {
    train.Step(layout.Track(), 1, 0.02f);
    hardest = std::max(hardest, before - train.Speed());
    fastest = std::max(fastest, before = train.Speed());
  }
  EXPECT_FLOAT_EQ(fastest, Convoy::Fastest);
  EXPECT_LT(hardest, Convoy::Brakes * 0.02f * 2.5f);
  EXPECT_EQ(train.Speed(), 0);
}

TEST(Rails, WaitsForLandThatIsMissing) {
  Layout layout(std::string(60, 'S'));
  bool loaded = false;
  const Rails::Track track = [&](Index cell) {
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

TEST(Rails, ClosedRailsStopATrain) {
  Layout layout("SSSSSSSS");
  const Index last(0, 0, 6);
  layout.cells[last] = {{Index(1, 0, 0), Index(-1, 0, 0)}};
  Convoy train = TrainAt(layout.Track(), {0, 0, 2}, 0);
  Drive(train, layout.Track(), 1, 5);
  EXPECT_NEAR(train.PoseOf(0).position.z, 5.5f - 0.85f, 0.05f);
  layout.cells[last].push_back({Index(0, 0, 1), Index(0, 0, -1)});  // a crossing
  Drive(train, layout.Track(), 1, 5);
  EXPECT_GT(train.PoseOf(0).position.z, 6);
}

TEST(Rails, ATrainStaysTogetherWhenASwitchIsThrownUnderIt) {
  Layout layout(std::string(30, 'S'));
  Convoy train = TrainAt(layout.Track(), {0, 0, 12}, 4);
  layout.cells[Index(0, 0, 9)] = {{Index(0, 0, -1), Index(1, 0, 0)}};
  const Trip run = Drive(train, layout.Track(), 1, 4);
  EXPECT_GT(run.way, 5);
  for (int i = 0; i < 5; ++i) EXPECT_NEAR(train.PoseOf(i).position.x, 0, 0.001f);
}

TEST(Rails, AHoleUnderARunningTrainCutsOffWhatIsBehindIt) {
  Layout layout(std::string(60, 'S'));
  Convoy train = TrainAt(layout.Track(), {0, 0, 14}, 6);
  Drive(train, layout.Track(), 1, 1);
  const int hole = engine::RoundToInt(train.PoseOf(2).position.z);
  layout.cells.erase(Index(0, 0, hole));
  const std::size_t lost = train.FirstLost(layout.Track());
  ASSERT_GE(lost, 3u);
  ASSERT_LE(lost, 4u);
  EXPECT_EQ(train.CutOff(lost).size(), 7 - lost);
  EXPECT_GT(Drive(train, layout.Track(), 1, 4).way, 10);  // the wagon over the hole gets out
  EXPECT_EQ(train.FirstLost(layout.Track()), train.Cars().size());
  Drive(train, layout.Track(), -1, 20);
  EXPECT_NEAR(train.PoseOf(lost - 1).position.z, hole + 0.5f + 0.85f, 0.05f);  // and never in again
}

TEST(Rails, ATrainStopsBeforeOthersAndBeforeItself) {
  const Layout line(std::string(60, 'S'));
  Convoy train = TrainAt(line.Track(), {0, 0, 12}, 2);
  const std::vector<vec3> others{{0, -0.5f, 30}, {1, -0.5f, 20}};  // the second on the next track
  for (int step = 0; step < 500; ++step) train.Step(line.Track(), 1, 0.02f, others);
  EXPECT_NEAR(train.PoseOf(0).position.z, 30 - 0.85f, 0.05f);

  // Its own last wagons still stand on the crossing that it comes back to.
  const Layout knot(std::string(12, 'S') + "SRSRSRSS");
  Convoy long_ = TrainAt(knot.Track(), {0, 0, 10}, 5);
  Drive(long_, knot.Track(), 1, 10);
  EXPECT_EQ(long_.Speed(), 0);
}

TEST(Rails, WagonsCoupleWhereTheyTouch) {
  const Layout layout(std::string(30, 'S'));
  const auto track = layout.Track();
  Convoy train = TrainAt(track, {0, 0, 12}, 0);
  const Convoy::Car wagon{.length = 1.7f};
  EXPECT_FALSE(train.Couple(track, wagon, {{0, -0.5f, 9.5f}, engine::Forward}, 0.3f)) << "too far";
  EXPECT_FALSE(train.Couple(track, wagon, {{1, -0.5f, 10.3f}, engine::Forward}, 0.3f)) << "beside";
  EXPECT_TRUE(train.Couple(track, wagon, {{0, -0.5f, 10.1f}, -engine::Forward}, 0.3f));
  EXPECT_NEAR(train.PoseOf(1).position.z, 10.1f, 0.001f) << "it doesn't jump";
  EXPECT_LT(train.PoseOf(1).forward.z, -0.9f) << "it doesn't turn about";
  Drive(train, track, 1, 3);
  EXPECT_NEAR(distance(train.PoseOf(0).position, train.PoseOf(1).position), 1.7f, 0.001f);
}
