// People in the running game.
#include "mobs/human_mob.h"
#include "mobs/pets/pettable.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "tests/worlds/play.h"
#include "voxel/core/standing.h"

namespace {
using namespace Play;
using engine::vec3;

// A seed identifies a person across visits and restarts. Pointers can't do that, as people vanish
// when the player leaves and are created again when he returns.
struct PeopleTest : GameTest {
  /// The skin of each person who is around, by the person's seed.
  static std::map<float, int> Outfits() {
    std::map<float, int> outfits;
    for (const HumanMob* person : engine::FindAll<HumanMob>()) {
      // The map alone would hide a second copy by overwriting the first, so this check turns every
      // call of Outfits into a test for duplicates.
      EXPECT_FALSE(outfits.contains(person->seed())) << "a person exists twice";
      outfits[person->seed()] = person->skinIndex();
    }
    return outfits;
  }
  // Returns null when the person isn't around. The seeds are compared exactly, so a saved seed
  // must come back without any rounding.
  static HumanMob* Find(float seed) {
    for (HumanMob* person : engine::FindAll<HumanMob>())
      if (person->seed() == seed) return person;
    return nullptr;
  }
  /// Goes to the village near the start of the first world.
  void Visit() {
    Do("go 80 60 80");
    Pass(15);
  }
};

TEST_F(PeopleTest, AVillageHasTheSamePeopleOnEveryVisit) {
  Visit();
  const auto first = Outfits();
  EXPECT_GE(first.size(), 6u);
  for (const HumanMob* person : engine::FindAll<HumanMob>()) {
    const vec3 feet = person->groundPosition();
    EXPECT_FALSE(Dunmarl::Standing::IsSolid(feet + engine::Up * 0.2f)) << feet.x << " " << feet.z;
    EXPECT_FALSE(Dunmarl::Standing::IsSolid(feet + engine::Up * 1.4f)) << feet.x << " " << feet.z;
  }
  Do("go 400 60 80");
  Pass(5);
  // Proves that the village is really gone, so that the next visit has to create its people again.
  for (const auto& [seed, outfit] : Outfits()) EXPECT_FALSE(first.contains(seed));
  Visit();
  EXPECT_EQ(Outfits(), first);
}

TEST_F(PeopleTest, PeopleTalkToEachOther) {
  Visit();
  int talks = 0;
  for (int i = 0; i < 60; ++i) {
    Pass(1);
    // Counts people, not conversations: two who talk for 11 of the 60 samples add 22, which is
    // enough.
    for (const HumanMob* person : engine::FindAll<HumanMob>())
      talks += person->company() != nullptr;
  }
  EXPECT_GT(talks, 20);
}

TEST_F(PeopleTest, AFriendIsStoredOnceAndKeepsHisClothes) {
  Visit();
  HumanMob& person = *engine::FindAll<HumanMob>().at(0);
  // Copied now, because the person's object doesn't survive the restart below.
  const float seed = person.seed();
  const int outfit = person.skinIndex();
  const std::string name = person.Name();
  auto& trust = *person.Owner().Get<Pettable>();
  for (int i = 0; i < 4; ++i) {
    // Runs before each of the four calls, so the first three must not open the question. The
    // fourth may, and the left button then answers it.
    EXPECT_EQ(Do("screen"), "States.GameplayState") << "the question came too early";
    trust.Tame();
    Pass(0.5);
  }
  Do("press leftButton");
  Pass(0.5);
  // The left button declines, and one more call of Tame is enough to ask again. The right button
  // accepts.
  EXPECT_FALSE(trust.tamed());
  trust.Tame();
  Pass(0.5);
  Do("press rightButton");
  Pass(0.5);
  ASSERT_TRUE(trust.tamed());
  EXPECT_TRUE(trust.following());

  ASSERT_TRUE(Worlds().SaveWorldAndData());
  CloseAndStart();
  Pass(4);
  // The first round looks at the friend as loaded after the restart, the second after the player
  // has left and come back.
  for (int visit = 0; visit < 2; ++visit) {
    HumanMob* found = Find(seed);
    ASSERT_TRUE(found);
    EXPECT_TRUE(found->IsTamed());
    EXPECT_EQ(found->skinIndex(), outfit);
    EXPECT_EQ(found->Name(), name);
    const auto* figure = found->Owner().GetInChildren<PlayerGraphic>();
    EXPECT_EQ(figure->holdingPivot->Children().size(), 1u) << "the flower is gone";
    Outfits();  // checks that nobody exists twice
    Do("go 400 60 80");
    Pass(5);
    Visit();
  }
}

TEST_F(PeopleTest, PeopleGoHomeAtNight) {
  Visit();
  const auto byDay = Outfits();
  Do("daytime 0.93");
  Pass(60);
  // Whole-number division: of 7 people by day, at most 2 may be outside.
  EXPECT_LE(Outfits().size(), byDay.size() / 3);
  Do("daytime 0.3");
  Pass(60);
  // Compares seeds and skins, so the same people must return in the same clothes.
  EXPECT_EQ(Outfits(), byDay);
}

TEST_F(PeopleTest, AWelcomeMatBringsAPersonWhoStaysAsLongAsItExists) {
  constexpr int Mat = 611, Stone = 7;
  auto buildFloor = [this] {
    Do("go 0 80 0");
    Pass(3);
    for (int x = 1; x < 8; ++x)
      for (int z = 1; z < 8; ++z) Put(x, 75, z, Stone);
  };
  buildFloor();
  const auto before = Outfits();
  const auto cell = Dunmarl::Engine::PositionToVoxelInfo({4, 76, 4});
  // The mat lies on the middle of the floor, whose upper face is at 75.5.
  ASSERT_TRUE(Dunmarl::Voxel::PlaceBlock(cell, Mat));
  Pass(1);
  auto after = Outfits();
  ASSERT_EQ(after.size(), before.size() + 1);
  // What remains is the new person. At least one entry is left, because the map was just found to
  // be one larger than before.
  for (const auto& [seed, outfit] : before) after.erase(seed);
  const float guest = after.begin()->first;
  EXPECT_LT(glm::distance(Find(guest)->groundPosition(), vec3(4, 75.5f, 4)), 3);

  ASSERT_TRUE(Worlds().SaveWorldAndData());
  CloseAndStart();
  Do("go 0 80 0");
  Pass(6);
  // The floor and the mat aren't built again, so both they and the guest's seed have to come from
  // the saved world.
  ASSERT_TRUE(Find(guest)) << "the guest is gone after a restart";
  for (bool night : {true, false}) {
    Do(night ? "daytime 0.93" : "daytime 0.3");
    Pass(8);
    EXPECT_EQ(Find(guest)->rests(), night);
  }
  Dunmarl::Voxel::DestroyBlock(Dunmarl::Engine::PositionToVoxelInfo({4, 76, 4}));
  Pass(1);
  EXPECT_FALSE(Find(guest));
}

TEST_F(PeopleTest, TheFirstPeopleAreBackAfterARestartWhereverThePlayerIs) {
  Pass(20);
  ASSERT_FALSE(Outfits().empty());
  const float seed = Outfits().begin()->first;
  // Copied, because the person is gone after the restart.
  const vec3 home = *Find(seed)->home;
  // A failed ASSERT in here leaves only the lambda; the test itself goes on.
  auto restartAt = [&](vec3 position) {
    Player::get()->SetDown(position);
    Pass(1);
    ASSERT_TRUE(Worlds().SaveWorldAndData());
    CloseAndStart();
  };
  restartAt(home);
  Pass(30);
  EXPECT_TRUE(Find(seed)) << "the player stands where the person lives";
  restartAt({400, 80, 80});
  Pass(5);
  // The person must be absent first, or finding him later wouldn't show that he came back.
  EXPECT_FALSE(Find(seed));
  // Sets the player 16 units beside the home, so he doesn't occupy the place where the person
  // appears.
  Player::get()->SetDown(home + vec3(16, 2, 0));
  Pass(30);
  EXPECT_TRUE(Find(seed)) << "the person's home wasn't loaded when the game started";
}

}  // namespace
