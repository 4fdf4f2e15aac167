// Spawning of wild mobs in the running game.
#include "mobs/spawning/mobs_manager.h"
#include "tests/worlds/play.h"
#include "voxel/core/standing.h"
#include "worlds/vfs/file_webgl.h"

namespace {
using namespace Play;
namespace Standing = Dunmarl::Standing;
using engine::vec3;

// The tests read the manager's own list of spawned mobs, so a count holds only until the next Pass
// and has to be copied if a later step needs it.
struct LandTest : GameTest {
  static const auto& Creatures() { return MobsManager::get()->spawnedMobs(); }
  // Samples two points of the mob's body: 0.2 above its feet and 0.1 below its top, so a mob 1.4
  // high is tested at 0.2 and 1.3. The limit of -20 rejects a mob that has dropped out of the
  // land, where there would be no solid block to notice.
  static bool StandsFree(const Mob& mob) {
    const vec3 feet = mob.groundPosition();
    return feet.y > -20 && !Standing::IsSolid(feet + engine::Up * 0.2f) &&
           !Standing::IsSolid(feet + engine::Up * (mob.Height() - 0.1f));
  }
  // Builds a new map on each call. Asking the result for a kind that isn't around therefore gives
  // 0, which the comparisons below rely on.
  static std::map<std::string, int> Kinds() {
    std::map<std::string, int> kinds;
    for (const auto& mob : Creatures()) ++kinds[mob->KindName()];
    return kinds;
  }
};

TEST_F(LandTest, SheepGrazeNearTheStartOfANewWorld) {
  for (const char* land : {"", "islands", "desert", "snow"}) {
    Enter(Worlds().AddNewUserWorld(std::string("New ") + land, land));
    Pass(6);
    const int before = int(Creatures().size());
    // A small island may have no room for the starting flock.
    EXPECT_GT(land == std::string("islands") ? before : Kinds()["Sheep"], 0) << land;
    // The limit applies to the whole list, whatever kinds it holds.
    EXPECT_LE(before, MobsManager::MAX_WILD_MOBS);
    for (const auto& mob : Creatures()) EXPECT_TRUE(StandsFree(*mob)) << land;
  }
}

TEST_F(LandTest, EveryLandscapeHasManyMobsAndNoneIsInsideABlock) {
  int total = 0;
  for (const char* land : {"standard", "hills", "savannah", "islands", "desert", "snow", "flat"}) {
    Enter(Worlds().AddNewUserWorld(std::string("Tour of ") + land, land));
    for (int stop = 0; stop < 5; ++stop) {
      // Neighbouring stops lie about 158 units apart, and the last one is at x = 520, z = 360.
      Do(engine::Join("go ", 130 * stop, " 45 ", 90 * stop));
      Pass(14);
      const int here = int(Creatures().size());
      // Both bounds are in one condition, so a failure alone wouldn't tell the number. The
      // streamed command supplies it, and runs only when the check fails.
      EXPECT_TRUE(here >= 25 && here <= MobsManager::MAX_WILD_MOBS)
          << Do("creatures") << " in " << land << ", stop " << stop;
      for (const auto& mob : Creatures())
        EXPECT_TRUE(StandsFree(*mob)) << mob->KindName() << " in " << land;
      total += here;
    }
  }
  // Seven landscapes with five stops make 35 counts. The minimum of 25 each would give only 875,
  // so the average must also be above 28.5.
  EXPECT_GT(total, 1000);
}

TEST_F(LandTest, TheNumberOfMobsStaysTheSameOnEveryVisit) {
  Enter(Worlds().AddNewUserWorld("Walk", "hills"));
  // Leaves the start, comes back and counts there, so that all counts are taken at the same place
  // after the same trip.
  auto walk = [this] {
    Do("go 40 60 0");
    Pass(4);
    Do("go 0 60 0");
    Pass(4);
    return double(Creatures().size());
  };
  const double before = walk();
  EXPECT_GT(before, 5);
  for (int i = 0; i < 9; ++i) walk();
  // This is the tenth walk after the first count. With 20 mobs at first the tolerance is 0.25 * 20
  // + 2 = 7, so 13 to 27 pass; mobs that pile up or dwindle with each trip would leave that range.
  EXPECT_NEAR(walk(), before, 0.25 * before + 2);
}

TEST_F(LandTest, AnimalsOfAWorldsOwnListFaceTheListedDirection) {
  const std::string id = Worlds().AddNewUserWorld("Parade", "flat");
  // The list is written between adding the world and entering it, so it is in place when the world
  // starts.
  Harrowfs::FileWebGL::WriteAllText(Worlds().GetWorldById(id)->GetPath() + "/animals",
                                    R"([{"name": "Cow", "yRot": 90}])");
  Enter(id);
  std::set<const Mob*> seen;
  // Short steps catch each animal within 0.1 of its appearance, before it has had much time to
  // turn. The set makes sure that it is measured only then. People are sorted out before the
  // insertion, so the final size counts animals alone.
  for (int i = 0; i < 60; ++i) {
    Pass(0.1);
    for (const auto& mob : Creatures())
      if (!mob->IsHuman() && seen.insert(mob.Get()).second) {
        EXPECT_NEAR(mob->Owner().Angles().y, 90, 20);  // the mob may have stepped aside since
      }
  }
  EXPECT_GT(seen.size(), 10u);
}

TEST_F(LandTest, ACustomSpawnerSpawnsItsMobOnceAndOnTheSpot) {
  Enter(Worlds().AddNewUserWorld("Guarded", "flat"));
  // Set before the trip, so that no random fox disturbs the count of exactly one.
  MobsManager::get()->spawnProbability = 0;
  Do("go 300 60 0");
  Pass(8);
  const auto ground = Standing::GroundBelow({316, 60, 0}, 60);
  ASSERT_TRUE(ground);
  // The ground is the upper face of a block, half a unit above its centre. With ground at 4.5,
  // adding 0.5 and rounding gives 5, the empty cell on top of the block.
  const Dunmarl::Index cell(glm::round(*ground + engine::Up * 0.5f));
  auto& chunk = *Dunmarl::Engine::PositionToChunk(cell.ToVector3());
  for (int i = 0; i < 2; ++i)  // registers twice, as happens when a chunk is rebuilt
    MobsManager::get()->RegisterCustomMobSpawner(chunk, cell, MobsContainer::GetMobByName("Fox"), 1,
                                                 1, 90);
  Pass(1.6);
  // Has to stop the test on failure, because the iterator found next is dereferenced without a
  // check.
  ASSERT_EQ(Kinds()["Fox"], 1) << Do("creatures");
  const auto fox = std::ranges::find(Creatures(), "Fox", [](auto& mob) { return mob->KindName(); });
  EXPECT_LT(glm::distance((*fox)->groundPosition(), *ground), 1.5f);
  // The 90 is the last argument of the registration above.
  EXPECT_NEAR((*fox)->Owner().Angles().y, 90, 5);
}

TEST_F(LandTest, ACustomSpawnerWorksInsideAHouse) {
  Do("go 0 80 0");
  const Dunmarl::Index bed(12, 70, 0);
  // Lays two slabs of five by five blocks, at y = 69 and y = 73. The bed's cell at 70 thus has a
  // floor directly below it and three free cells under the roof.
  for (int x = -2; x <= 2; ++x)
    for (int z = -2; z <= 2; ++z)
      for (int y : {-1, 3}) Put(bed.x + x, bed.y + y, bed.z + z, 30);
  auto& chunk = *Dunmarl::Engine::PositionToChunk(bed.ToVector3());
  MobsManager::get()->RegisterCustomMobSpawner(chunk, bed, MobsContainer::GetMobByName("Fox"), 1,
                                               1);
  Pass(1.6);
  // Only the position decides here: 2.5 units around the bed keep out a mob that was put on top of
  // the roof, whose upper face is at 73.5.
  EXPECT_TRUE(std::ranges::any_of(Creatures(), [&](const auto& mob) {
    return glm::distance(mob->groundPosition(), bed.ToVector3()) < 2.5f;
  })) << Do("creatures");
}

TEST_F(LandTest, PlacingASheepBlockSpawnsASheep) {
  Do("go 0 80 0");
  Cell(3, 79, 0);
  EXPECT_TRUE(Dunmarl::Voxel::PlaceBlock(Dunmarl::Engine::PositionToVoxelInfo({3, 79, 0}), 610));
  // Placing succeeds, yet the cell stays empty: the block is turned into a mob and must not remain
  // in the world.
  EXPECT_EQ(Cell(3, 79, 0), 0);
  Pass(0.1);
  EXPECT_TRUE(std::ranges::any_of(Creatures(), [](const auto& mob) {
    return glm::distance(mob->groundPosition(), vec3(3, 78, 0)) < 3;
  }));
}

TEST_F(LandTest, ChangingTheScaleOfAllMobsLeavesPeopleUnchanged) {
  MobsManager& mobs = *MobsManager::get();
  mobs.scaleEveryMobBy = 2;
  // Both kinds are spawned with the factor already set to 2, so the difference in the results
  // comes from the kind alone. Only the scale is read, so it doesn't matter that the mobs start
  // high in the air.
  auto grown = [&](const char* kind) -> const Mob& {
    Mob* mob = mobs.Spawn({.kind = MobsContainer::GetMobByName(kind), .position = {0, 90, 0}});
    Pass(0.5);
    return *mob;
  };
  EXPECT_FLOAT_EQ(grown("Sheep").Owner().LocalScale().y, 2);
  EXPECT_FLOAT_EQ(grown("Person").Owner().LocalScale().y, 1);
}

}  // namespace
