/*
 * Lets walkers cross a small furnished room and measures where they end up, how long they take and
 * how near they come to obstacles. The fixture makes the floor, each test adds boxes and walkers,
 * and GoTo() sets a destination that Walk() or Pass() then gives them time to reach. Furniture
 * placed before the first frame needs no notice; when it changes later, the tests call
 * floor.Changed() before the next GoTo().
 */
#include "engine/navigation/floor.h"

#include "engine/bodies/colliders.h"
#include "tests/engine/fixture.h"

namespace {
using namespace engine;

struct NavigationTest : EngineTest {
  // Must stay above floor, which is initialized from it.
  Object& room = CreateObject("room");
  Floor& floor = room.Add<Floor>();

  NavigationTest() { floor.size = {12, 8}; }

  // The size is that of the whole box, so a height of 1 needs y = 0.5 to stand on the floor.
  Object& Furniture(vec3 position, vec3 size) {
    Object& object = CreateObject("furniture", &room);
    object.SetPosition(position);
    object.Add<BoxCollider>().size = size;
    return object;
  }
  static Walker& WalkerAt(vec3 position) {
    Object& object = CreateObject("walker");
    object.SetPosition(position);
    return object.Add<Walker>();
  }
  /// Runs frames until all walkers have arrived. Returns the seconds that took; -1 after half a
  /// minute.
  float Walk(const std::vector<Walker*>& walkers, const std::function<void()>& eachFrame = {}) {
    // Arrival in the very first frame gives 0, so a test that expects more than 0 rules out both a
    // timeout and a walker that never set off.
    for (int frame = 0; frame < 60 * 30; ++frame) {
      Frame();
      if (eachFrame) eachFrame();
      if (std::ranges::all_of(walkers, [](Walker* w) { return w->Arrived(); }))
        return frame / 60.0f;
    }
    return -1;
  }
  static float Distance(const Walker& walker, vec3 point) {
    return glm::distance(walker.Owner().Position(), point);
  }
};

TEST_F(NavigationTest, WalkersGoAroundFurniture) {
  Object& counter = Furniture({0, 0.5f, 0.5f}, {1, 1, 7});  // leaves a gap at the edge of the floor
  Walker& walker = WalkerAt({-4, 0, 2});
  walker.GoTo({4, 0, 2});
  float nearest = 9;
  float time = Walk({&walker}, [&] {
    vec3 position = walker.Owner().Position();
    // The distance to the counter seen from above: on each axis what lies beyond half its size, at
    // least 0. At x = -0.8 beside it, that is 0.8 - 0.5 = 0.3. The 9 makes the height irrelevant.
    vec3 outside = glm::max(glm::abs(position - vec3(0, 0, 0.5f)) - vec3(0.5f, 9, 3.5f), vec3(0));
    nearest = std::min(nearest, glm::length(outside));
  });
  EXPECT_LT(Distance(walker, {4, 0, 2}), 0.2f);
  // The straight way is 8 units long, and the detour around the end at z = -3 is clearly longer.
  EXPECT_GT(time, 8.2f / walker.speed) << "it must have walked through the counter";
  EXPECT_GT(nearest, 0.15f);

  // The collider has to be gone before Changed() is called, and Destroy() would leave it until the
  // next frame.
  DestroyNow(&counter);
  floor.Changed();
  walker.GoTo({-4, 0, 2});
  EXPECT_LT(Walk({&walker}), 3.5f) << "the counter is gone";
}

TEST_F(NavigationTest, AWalkerFacesItsDirectionAndStopsAtItsDestination) {
  Walker& walker = WalkerAt({0, 0, 0});
  walker.GoTo({3, 0, 0});
  Pass(0.5);
  EXPECT_NEAR(walker.Owner().Angles().y, 90, 3);
  Pass(2);
  vec3 there = walker.Owner().Position();
  Pass(1);
  EXPECT_LT(Distance(walker, there), 0.01f);
}

TEST_F(NavigationTest, CrossingCrowdsDontBlockEachOther) {
  Furniture({0, 0.5f, 2.5f}, {1, 1, 3});
  Furniture({0, 0.5f, -2.5f}, {1, 1, 3});  // leaves a gap of two units between both
  std::vector<Walker*> walkers;
  for (int i = 0; i < 12; ++i) {
    // The integer division puts two walkers in each of six rows, one on each side. Each heads for
    // the point opposite the center, so all paths meet in the gap: number 3 goes from (-5, -1.5)
    // to (5, 1.5).
    const float side = i % 2 ? -1 : 1, z = (i / 2 - 2.5f);
    walkers.push_back(&WalkerAt({side * 5, 0, z}));
    walkers.back()->GoTo({-side * 5, 0, -z});
  }
  EXPECT_GT(Walk(walkers), 0);
  for (int i = 0; i < 12; ++i)
    EXPECT_LT(Distance(*walkers[i], {(i % 2 ? 5 : -5), 0, 2.5f - i / 2}), 0.5f) << i;
}

TEST_F(NavigationTest, AWalkerStopsNearAnOccupiedOrUnreachableDestination) {
  Walker &first = WalkerAt({2, 0, 0}), &second = WalkerAt({-4, 0, 0});
  second.GoTo(first.Owner().Position());
  EXPECT_GT(Walk({&second}), 0);
  EXPECT_LT(Distance(second, {2, 0, 0}), 0.8f);

  Furniture({0, 0.5f, 0}, {1, 1, 8});  // blocks the whole room, from wall to wall
  floor.Changed();
  second.Owner().SetPosition({-4, 0, 0});
  second.GoTo({4, 0, 0});
  // Without a way through, the walker still has to arrive, on its own side of the wall.
  EXPECT_GT(Walk({&second}), 0);
  EXPECT_LT(second.Owner().Position().x, 0);
}

TEST_F(NavigationTest, ADisabledWalkerStaysWhereItWasPlaced) {
  Furniture({3, 0.5f, 0}, {1, 1, 1});
  Walker &guest = WalkerAt({3, 0, 0}), &other = WalkerAt({-2, 0, 0});
  guest.SetEnabled(false);
  // The destination is just in front of the box, which begins at x = 2.5, and so close to the
  // guest that an enabled walker might make way.
  other.GoTo({2.4f, 0, 0});
  Walk({&other});
  EXPECT_EQ(Distance(guest, {3, 0, 0}), 0);
  guest.SetEnabled(true);
  guest.GoTo({3, 0, 3});
  EXPECT_GT(Walk({&guest}), 0) << "it can leave a position inside furniture";
  EXPECT_LT(Distance(guest, {3, 0, 3}), 0.2f);
}

}  // namespace
