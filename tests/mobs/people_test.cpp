// People in the land, in the whole game.
#include "mobs/human_mob.h"
#include "mobs/pets/pettable.h"
#include "player/player.h"
#include "tests/worlds/play.h"
#include "voxel/core/standing.h"

namespace {
using namespace Play;
using engine::vec3;

struct PeopleTest : GameTest {
  /// All who are there, with what they wear.
  static std::map<float, int> Outfits() {
    std::map<float, int> outfits;
    for (const HumanMob* person : engine::FindAll<HumanMob>()) {
      EXPECT_FALSE(outfits.contains(person->seed())) << "somebody is there twice";
      outfits[person->seed()] = person->skinIndex();
    }
    return outfits;
  }
  /// The village near where the first world begins.
  void Visit() {
    Do("go 80 60 80");
    Pass(15);
  }
};

TEST_F(PeopleTest, AVillageHasTheSamePeopleWheneverOneComes) {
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
  for (const auto& [seed, outfit] : Outfits()) EXPECT_FALSE(first.contains(seed));
  Visit();
  EXPECT_EQ(Outfits(), first);
}

TEST_F(PeopleTest, TheyTalkToEachOther) {
  Visit();
  int talks = 0;
  for (int i = 0; i < 60; ++i) {
    Pass(1);
    for (const HumanMob* person : engine::FindAll<HumanMob>())
      talks += person->company() != nullptr;
  }
  EXPECT_GT(talks, 20);
}

}  // namespace
