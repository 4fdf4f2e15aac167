/*
 * Checks where a body can stand in a small world of blocks. The tests build obstacles with Put and
 * then ask Fits about a given position, Nearest for a free place close by, or GroundBelow for the
 * ground under a point. Cells are centred on whole numbers, so a block at y = 0 reaches from -0.5
 * to 0.5. Nearest and GroundBelow return an empty result when they find nothing.
 */
#include "voxel/core/standing.h"

#include "tests/voxel/world.h"

using engine::vec3;
namespace Standing = Dunmarl::Standing;

/// A world with stone up to y = -1, so that feet on the ground are at y = -0.5.
struct StandingTest : VoxelTest {
  StandingTest() { Enter({0, 0, 0}); }
  static constexpr float Top = -0.5f;
  static constexpr Standing::Body person{};
};

TEST_F(StandingTest, ABodyNeedsGroundAndRoom) {
  Put(4, 0, 4, 5);   // a block
  Put(8, 1, 4, 5);   // a low roof
  Put(4, -1, 8, 0);  // a hole of one cell
  Put(8, -1, 8, 0);  // a hole of two cells
  Put(8, -2, 8, 0);
  Put(12, 0, 4, 12);  // a puddle
  struct Case {
    vec3 feet;
    float width, height;
    bool fits;
  };
  // A body 1.6 wide at x = 5 begins at 4.2 and hits the block that ends at 4.5; one 0.7 wide
  // begins at 4.65. The roof at y = 1 starts at 0.5 and leaves 1.0 above the feet. A hole of one
  // cell can be stood across, one of two cells can't. No chunk is loaded at x = 900.
  for (const Case& c : std::initializer_list<Case>{{{2, Top, 2}, 0.7f, 1.5f, true},
                                                   {{2, Top + 1, 2}, 0.7f, 1.5f, false},
                                                   {{4, Top, 4}, 0.7f, 1.5f, false},
                                                   {{4, Top + 1, 4}, 0.7f, 1.5f, true},
                                                   {{5, Top, 4}, 0.7f, 1.5f, true},
                                                   {{5, Top, 4}, 1.6f, 1.5f, false},
                                                   {{8, Top, 4}, 0.7f, 1.5f, false},
                                                   {{8, Top, 4}, 0.7f, 0.9f, true},
                                                   {{5, Top, 8}, 1.6f, 1.5f, true},
                                                   {{9, Top, 8}, 1.6f, 1.5f, false},
                                                   {{12, Top, 4}, 0.7f, 1.5f, false},

                                                   {{900, Top, 2}, 0.7f, 1.5f, false}})
    EXPECT_EQ(Standing::Fits(c.feet, {.width = c.width, .height = c.height}), c.fits)
        << c.feet.x << " " << c.feet.y << " " << c.feet.z << ", wide " << c.width;
}

TEST_F(StandingTest, SwimmersFitOnlyIntoWaterAndFlyersOnlyIntoAir) {
  using enum Standing::Element;
  for (int y : {0, 1}) Put(4, y, 4, 12);
  EXPECT_TRUE(Standing::Fits({4, Top, 4}, {.element = Water}));
  EXPECT_FALSE(Standing::Fits({4, Top + 1, 4}, {.element = Water})) << "half of it is in the air";
  EXPECT_TRUE(Standing::Fits({4, Top + 5, 4}, {.element = Air}));
  EXPECT_FALSE(Standing::Fits({4, Top, 4}, {.element = Air}));
}

TEST_F(StandingTest, TheNearestPlaceToStandIsFoundBesideAWall) {
  for (int x = 2; x <= 5; ++x)
    for (int z = 2; z <= 8; ++z)
      for (int y = 0; y < 6; ++y) Put(x, y, z, 5);
  Put(6, -1, 5, 0);  // the nearest free cell is above a pit
  Put(6, -2, 5, 0);
  Put(6, -3, 5, 0);
  const auto feet = Standing::Nearest({5, Top, 5}, person);
  ASSERT_TRUE(feet);
  EXPECT_TRUE(Standing::Fits(*feet, person));
  // The wall fills x = 5 and the pit lies at z = 5, so the place one cell aside is taken.
  EXPECT_EQ(*feet, vec3(6, Top, 4));
  // A position that fits comes back unchanged, not moved to the centre of a cell.
  EXPECT_EQ(Standing::Nearest({12.3f, Top, 5}, person), vec3(12.3f, Top, 5)) << "it was free";
  EXPECT_FALSE(Standing::Nearest({5, Top - 14, 5}, person)) << "deep in the rock";
}

TEST_F(StandingTest, TheGroundIsFoundBelowPlantsButNotBelowRoofs) {
  Put(4, 0, 4, 30);
  EXPECT_EQ(Standing::GroundBelow({4, 12, 4}), vec3(4, Top, 4));
  Put(8, 3, 4, 20);
  EXPECT_FALSE(Standing::GroundBelow({8, 12, 4})) << "a roof of glass";
  Put(12, 0, 4, 12);
  EXPECT_FALSE(Standing::GroundBelow({12, 12, 4})) << "water";
  EXPECT_FALSE(Standing::GroundBelow({4, -3, 4})) << "from inside the ground";
}
