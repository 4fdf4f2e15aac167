// The edition "journey": four worlds in a row, each with a trail to the item that opens its gate.
#include "interactive/game_play_objects.h"
#include "mobs/pets/pet_manager.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "tests/worlds/play.h"
#include "voxel/core/standing.h"
#include "worlds/vfs/file_webgl.h"

namespace {
using engine::vec3;

// Plays through the worlds in a single run: it visits the objects of a world's trail in file
// order, checks that the pebble was collected, then walks through the gate into the next world.
// Inventory and pet carry over from one world to the next, so a failure early on can cause others
// later.
struct JourneyWorlds : Play::StoreTest {
  JourneyWorlds() { Play::Start("journey"); }
  static std::vector<GamePlayObjectBase> Trail() {
    const std::string file = Play::Worlds().GetCurrentWorld().GetPath() + "/gameplayObjects";
    return Common::Utils::JSONHelper::Deserialize<WorldObjectsData>(
               Harrowfs::FileWebGL::ReadAllText(file))
        ->resources;
  }
};

TEST_F(JourneyWorlds, TrailsLeadToThePebblesThatOpenTheGates) {
  constexpr int FirstPebble = 60;
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  auto& pets = Common::Managers::Manager::Get<PetManager>();
  for (int land = 0; land < 4; ++land) {
    Play::Pass(5);  // the gate rises out of the ground
    // The dog is called only in the first world; in the later ones it must have come along by
    // itself.
    if (land == 0) pets.Call("Dog");
    ASSERT_TRUE(pets.currentPet()) << "the pet must follow to land " << land;
    EXPECT_EQ(pets.currentPet()->KindName(), "Dog");
    const std::string name = Play::Worlds().GetCurrentWorld().name;
    vec3 last = Player::get()->Feet();
    for (const GamePlayObjectBase& object : Trail()) {
      constexpr float MaxSpacing = 17;
      // The first distance is measured from the player's feet, so the trail must also begin near
      // the arrival point.
      EXPECT_LT(glm::distance(object.position, last), MaxSpacing) << name << ", after " << last.x;
      last = object.position;
      Play::Do(engine::Join("go ", last.x, " ", last.y + 0.5f, " ", last.z));
      Play::Pass(0.5);
      EXPECT_FALSE(Dunmarl::Standing::IsSolid(last)) << name << ", at " << last.x;
      // An object at height 10 needs free space at 10, and either solid ground at 8 or water at 9.
      EXPECT_TRUE(Dunmarl::Standing::IsSolid(last - 2.0f * engine::Up) ||
                  Dunmarl::Standing::At(last - engine::Up) == Dunmarl::Standing::Matter::Water)
          << name << ": the player can't jump up to " << last.x;
    }
    // The pebbles have consecutive ids, one for each world: land 2 gives 62.
    EXPECT_EQ(PlayerData::get().playerItems.GetResourcesCount(FirstPebble + land), 1) << name;
    Play::Do("meet gate");
    Play::Pass(0.2);
    Play::Do("hold W 1");
    Play::Pass(15);
    EXPECT_NE(Play::Worlds().GetCurrentWorld().name, name)
        << "walking into the gate's light must change the world";
  }
  // The fourth gate closes the circle and leads back to the first world.
  EXPECT_EQ(Play::Worlds().GetCurrentWorld().uniqueId, home);
}

}  // namespace
