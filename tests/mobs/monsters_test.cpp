// How monsters find and attack the player.
#include "mobs/monsters/enemy_mob.h"
#include "mobs/monsters/monster_navigator.h"
#include "player/player.h"
#include "tests/voxel/world.h"
#include "voxel/types/collectible_voxel.h"

namespace {
using engine::vec3;

/// A world of stone up to y = -1, so mobs stand at y = -0.5. The player stands where BuildHouse
/// builds a house with a room of three by three cells.
struct MonstersTest : VoxelTest {
  // Blocks are centred on whole numbers, so the ones at y = -1 end at -0.5.
  static constexpr float Top = -0.5f,
                         Middle = 0.6f;  // the height of the player's origin above his feet
  static constexpr int Dirt = 1, Stone = 5, Door = 31;

  MonstersTest() {
    // The door's blocks are added while the world starts. The member doors is declared further
    // down, but members are initialised before the constructor's body runs, so it is ready here.
    StartWorld([this](Dunmarl::Engine& world) {
      for (Dunmarl::Voxel* block : doors->Blocks()) world.lVoxels.push_back({*block, nullptr, 0});
    });
    engine::Resources::MountContent();
    // Gives the blocks with these ids an object to be picked up. The loot test counts the pickups
    // with id 202.
    for (int id : {200, 201, 202, 599}) {
      auto& apple = engine::CreateObject("pickup").Add<Dunmarl::CollectibleVoxel>();
      apple.index = std::uint16_t(id);
      Dunmarl::Engine::SetBlock(std::uint16_t(id), apple, 0);
    }
    Enter({0, 0, 0});
    // This player has no capsule to push, so the Health is on another object.
    prey = engine::CreateObject("player", &health.Owner());
    prey->SetPosition({8, Top + Middle, 8});
    prey->Add<Player>();
    Pass(0.1);
  }
  static EnemyMob& SpawnEnemy(const std::string& kind, vec3 feet) {
    // Creates the mob straight from its template, without the manager that spawns wild mobs, so a
    // test has only the monsters it asks for.
    engine::Object& object =
        engine::Instantiate(*engine::Load<engine::Template>("mobs/" + kind + "/" + kind));
    object.SetPosition(feet);
    return *object.Get<EnemyMob>();
  }
  float Hp() const { return health.hp(); }
  // Sets the walls from y = 0 to 2 and the roof at 3. Cells of the room are skipped, so the player
  // inside isn't buried.
  void BuildHouse(int block) {
    for (int x = 6; x <= 10; ++x)
      for (int z = 6; z <= 10; ++z)
        for (int y = 0; y <= 3; ++y)
          if (y == 3 || x == 6 || x == 10 || z == 6 || z == 10) Put(x, y, z, block);
    Pass(0.3);
  }
  static void OpenDoor() {
    // Removes two blocks from the wall at z = 10, so the opening is two cells high and on the side
    // of larger z.
    for (int y : {0, 1}) Put(8, y, 10, 0);
  }

  std::shared_ptr<Dunmarl::BlockFile> doors = Dunmarl::BlockFile::FromText(
      "<blocks> <Voxel index='31' VTransparency='transparent' VColliderType='mesh'/> </blocks>",
      "door of the test");
  Health& health = engine::CreateObject("rig").Add<Health>();
  engine::Ref<engine::Object> prey;
};

TEST_F(MonstersTest, MonstersFindThePathAroundAHouseToItsDoor) {
  health.invulnerability = true;
  for (const std::string kind : {"Zombie", "Spider", "Ghost", "Digger"}) {
    // Building again for each kind closes the old opening and replaces walls that the previous
    // monster may have damaged.
    BuildHouse(Stone);
    OpenDoor();
    // The monster starts at z = -2, on the side opposite to the opening, so the straight way to
    // the player ends at a wall.
    EnemyMob& monster = SpawnEnemy(kind, {8, Top, -2});
    Pass(15);
    // A monster still outside can't pass: the outer faces of the walls are 2.5 units from the
    // player in the middle of the room.
    EXPECT_LT(glm::distance(monster.groundPosition(), prey->Position()), 2.2f)
        << kind << " " << monster.groundPosition().x << " " << monster.groundPosition().y << " "
        << monster.groundPosition().z;
    engine::DestroyNow(&monster.Owner());
  }
}

TEST_F(MonstersTest, AClosedDoorStopsMonsters) {
  BuildHouse(Stone);
  OpenDoor();
  Put(8, 0, 10, Door);
  EnemyMob& zombie = SpawnEnemy("Zombie", {8, Top, 14});
  Pass(6);
  // The outer face of the wall is at 10.5, so the zombie must still be in front of it.
  EXPECT_GT(zombie.groundPosition().z, 10.5f);
  const Dunmarl::VoxelInfo door = Cell(8, 0, 10);
  door.chunk->OpenDoor(door.rawIndex());
  Pass(5);
  EXPECT_LT(zombie.groundPosition().z, 10);
}

TEST_F(MonstersTest, MonstersClimbStepsToThePlayer) {
  // Each layer begins one cell further along z: at 4, 5, 6 and 7. This makes stairs one block high
  // and one deep, with the top at y = 3.5, where the player's feet are.
  for (int step = 0; step < 4; ++step)
    for (int x = 0; x < 16; ++x)
      for (int z = 4 + step; z < 16; ++z) Put(x, step, z, Stone);
  prey->SetPosition({8, Top + 4 + Middle, 10});
  EnemyMob& zombie = SpawnEnemy("Zombie", {6, Top, -3});
  Pass(10);
  EXPECT_LT(glm::distance(zombie.groundPosition(), prey->Position()), 2.2f);
}

TEST_F(MonstersTest, NoMonsterGetsThroughStone) {
  BuildHouse(Stone);
  prey->SetPosition({8, Top + Middle, 7.2f});  // within reach through the wall
  for (const std::string kind : {"Zombie", "Spider", "Ghost", "Digger"})
    SpawnEnemy(kind, {8, Top, kind == "Digger" ? 12.0f : 4.0f});
  Pass(60);
  // Full health is 5, so a single hit in the whole minute fails the test.
  EXPECT_EQ(Hp(), 5);
}

TEST_F(MonstersTest, ADiggerGetsThroughDirt) {
  BuildHouse(Dirt);
  SpawnEnemy("Digger", {8, Top, 2});
  Pass(20);
  EXPECT_LT(Hp(), 5);
}

TEST_F(MonstersTest, ASuicidalDiggerDiesOnlyByAttackingATarget) {
  const auto suicidal = engine::Template::FromText(
      "<object template='mobs/Digger/Digger'> <Digger isSuicidal='true'/> </object>", "digger");
  BuildHouse(Dirt);
  engine::Ref<engine::Object> digger = engine::Instantiate(*suicidal);
  digger->SetPosition({8, Top, 2});
  int steps = 0;
  while (digger && Hp() == 5 && steps < 200) Pass(0.1), ++steps;
  // The digger must outlive both the digging and the step in which the damage arrives. Its death
  // is expected within the next two seconds.
  EXPECT_TRUE(digger) << "digging killed it";
  Pass(2);
  EXPECT_LT(Hp(), 5);
  EXPECT_FALSE(digger);
}

TEST_F(MonstersTest, APlayerWhoStepsBackDuringTheWindUpIsNotHit) {
  EnemyMob& zombie = SpawnEnemy("Zombie", {8, Top, 6.5f});
  int hits = 0;
  // Waits for the moment when the zombie has a target, because the times below count from the
  // start of the attack.
  for (int i = 0; i < 100 && !zombie.FindTarget(); ++i) Pass(0.02);
  Pass(0.2);  // the attack's wind-up has begun
  prey->SetPosition({8, Top + Middle, 12});
  Pass(0.4);
  EXPECT_EQ(Hp(), 5);
  // Added only after the dodge, so it counts the hits of the following 8 seconds. With 2.5 seconds
  // between them at most four fit, at 0, 2.5, 5 and 7.5; two is the minimum because the zombie has
  // to walk to the player first.
  health.onHitAction.Add(*prey->Get<Player>(), [&](vec3) { ++hits; });
  Pass(8);
  EXPECT_GE(hits, 2);
  EXPECT_LE(hits, 4) << "the cooldown is 2.5 seconds";
}

TEST_F(MonstersTest, MonstersStopHuntingADeadPlayer) {
  EnemyMob& zombie = SpawnEnemy("Zombie", {8, Top, 6});
  Pass(20);
  EXPECT_EQ(Hp(), 0);
  EXPECT_EQ(zombie.FindTarget(), nullptr);
  // Moves the dead player far away. A zombie that still hunted him would come past z = 20.
  prey->SetPosition({8, Top + Middle, 30});
  Pass(5);
  EXPECT_LT(zombie.groundPosition().z, 20) << "the zombie followed the dead player";
  // Nothing is compared after this: the zombie just has to keep running when the player's object
  // no longer exists.
  engine::DestroyNow(prey);
  Pass(5);
}

TEST_F(MonstersTest, AMonsterDropsItsLootOnlyOnce) {
  for (const bool byHand : {false, true}) {
    EnemyMob& zombie = SpawnEnemy("Zombie", {8, Top, 2});
    const engine::Ref<EnemyMob> alive = zombie;
    Pass(0.2);
    // Goes on hitting after the zombie may have died already, since each further hit could drop
    // the loot again.
    for (int hit = 0; hit < 3; ++hit) {
      // Both branches of the conditional need the same type, hence the cast of the second to void.
      byHand ? zombie.OnDig() : void(Combat::Strike(zombie.Owner(), 9, engine::Right));
      Pass(0.1);
    }
    Pass(2);
    EXPECT_FALSE(alive);
    int hearts = 0;
    for (const auto* pickup : engine::FindAll<Dunmarl::CollectibleVoxel>())
      hearts += pickup->id == 202;
    // The first zombie's heart still lies there in the second round, so the expected number is the
    // sum of both.
    EXPECT_EQ(hearts, byHand ? 2 : 1);
  }
}

}  // namespace
