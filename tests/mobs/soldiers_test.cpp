// Toy soldiers, enemy ones and recruits of the player, and monster dens.
#include "mobs/army/soldiers.h"

#include "combat/projectile.h"
#include "combat/weapons/grenade.h"
#include "mobs/monsters/enemy_nodes.h"
#include "mobs/spawning/mobs_manager.h"
#include "options/global_settings.h"
#include "player/player.h"
#include "tests/worlds/play.h"

namespace {
using engine::vec3;

/// Puts the player in the middle of a stone floor high above the terrain.
struct SoldiersTest : Play::StoreTest {
  static constexpr int Floor = 60, Stone = 5, Edge = 12;
  // The world must be started before the player can be looked up. He is put on the floor once its
  // blocks are there, and further time passes before a test begins.
  SoldiersTest() {
    Play::Start("monster-nights");
    engine::FindTagged("Player")->SetPosition({0, Floor + 3, 0});
    for (int x = -Edge; x <= Edge; ++x)
      for (int z = -Edge; z <= Edge; ++z) Play::Put(x, Floor, z, Stone);
    Play::Pass(0.5);
    player = Player::get();
    health = player->Owner().Get<Health>();
    PutPlayer(At(0, 0));
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Play::Pass(0.5);
  }
  // Half a unit above the floor blocks' centres is their upper face, so mobs and player stand on
  // it at 60.5.
  static vec3 At(float x, float z) { return {x, Floor + 0.5f, z}; }
  void PutPlayer(vec3 feet) { player->SetDown(feet, 0); }
  // The cast isn't checked, so the kind must be an EnemyMob. That holds for the player's recruits,
  // too.
  static EnemyMob& SpawnEnemy(const std::string& kind, vec3 feet) {
    return *static_cast<EnemyMob*>(
        MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName(kind), .position = feet}));
  }
  /// Builds walls around the player, with a roof at their top if `roof`.
  static void BuildWalls(int height, bool roof) {
    // The ring at distance 2 leaves 3 x 3 cells free inside. With a height of 4 and a roof, the
    // top layer is closed and three free cells remain above the floor.
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z)
        for (int y = 1; y <= height; ++y)
          if (std::abs(x) == 2 || std::abs(z) == 2 || (roof && y == height))
            Play::Put(x, Floor + y, z, Stone);
    Play::Pass(0.3);
  }

  engine::Ref<Player> player;
  engine::Ref<Health> health;
};

TEST_F(SoldiersTest, SoldiersHitAStandingPlayerButNotThroughWalls) {
  const std::vector<std::string> kinds{"ShootingEnemy", "AntiTankEnemy", "StationaryEnemy"};
  for (const std::string& kind : kinds) {
    PutPlayer(At(0, 0));
    // Restores the health for each kind, so that one soldier's hits don't count for the next.
    health->SetHp(5);
    EnemyMob& enemy = SpawnEnemy(kind, At(0, 10));
    for (int i = 0; i < 5 && health->hp() == 5; ++i) Play::Pass(6);  // some shots miss
    EXPECT_LT(health->hp(), 5) << kind;
    engine::DestroyNow(&enemy.Owner());
    Play::Pass(3);  // until all shots have landed
  }
  PutPlayer(At(0, 0));
  BuildWalls(4, true);
  health->SetHp(5);
  // All three kinds shoot at once for 15 seconds, and a single hit through the walls would lower
  // the health.
  for (const std::string& kind : kinds) SpawnEnemy(kind, At(0, 10));
  Play::Pass(15);
  EXPECT_EQ(health->hp(), 5);
}

TEST_F(SoldiersTest, SoldiersStepBackFromThePlayerAndThenFaceHim) {
  // Keeps the player alive while the soldier moves and shoots, since his death would end the
  // situation under test.
  health->invulnerability = true;
  const EnemyMob& soldier = SpawnEnemy("ShootingEnemy", At(0, 1.5f));
  Play::Pass(5);
  // Drops the height, so that distance and direction are measured on the floor.
  const vec3 toPlayer = (player->Feet() - soldier.groundPosition()) * vec3(1, 0, 1);
  EXPECT_GT(glm::length(toPlayer), 4);
  EXPECT_LT(glm::length(toPlayer), 9);
  // Both vectors have length 1, so 0.8 allows the soldier to look about 37 degrees past the
  // player.
  EXPECT_GT(glm::dot(engine::Normalized(toPlayer), soldier.Owner().Forward()), 0.8f);
}

TEST_F(SoldiersTest, SoldiersThrowGrenadesOverWallsFromEverySide) {
  health->invulnerability = true;
  // Two blocks stop direct shots at the player, while the open top leaves a way for grenades.
  BuildWalls(2, false);
  for (const vec3 from : {At(0, 9), At(0, -9), At(9, 0), At(-9, 0)}) {
    EnemyMob& soldier = SpawnEnemy("ShootingEnemy", from);
    // A soldier who can't run stays on his side, so each of the four directions is really tested.
    soldier.runSpeed = 0;
    // Stays infinite if no grenade is thrown, which fails the check as well.
    float nearest = INFINITY;
    for (int i = 0; i < 110; ++i) {
      Play::Pass(0.1);
      for (const auto* grenade : engine::FindAll<Grenade>())
        if (grenade->isFlying())
          nearest = std::min(nearest, glm::distance(grenade->Owner().Position(), player->Feet()));
    }
    EXPECT_LT(nearest, 2) << from.x << " " << from.z;
    engine::DestroyNow(&soldier.Owner());
    Play::Pass(3);
  }
}

TEST_F(SoldiersTest, RecruitsHoldTheirFireWhileThePlayerIsInTheLineOfFire) {
  EnemyMob& enemy = SpawnEnemy("ShootingEnemy", At(0, 8));
  EnemyMob& soldier = SpawnEnemy("Soldier", At(0, -4));
  Play::Pass(0.1);
  // The player stands at z = 0, between the recruit at -4 and the enemy at 8, so there is no
  // target until he steps aside to x = 4.
  EXPECT_EQ(soldier.FindTarget(), nullptr);
  PutPlayer(At(4, 0));
  EXPECT_EQ(soldier.FindTarget(), &enemy.Owner());
  // The zombie is 2 units from the recruit and the soldier 12, so distance alone would make the
  // zombie the target.
  SpawnEnemy("Zombie", At(-2, -4));
  EXPECT_EQ(soldier.FindTarget(), &enemy.Owner()) << "recruits fight only soldiers and machines";
  EXPECT_FALSE(Combat::IsNotFriendly(soldier.Owner()))
      << "the player's shots would hurt his recruit";
  // With the soldier gone, the machine is the one target left that a recruit accepts.
  engine::DestroyNow(&enemy.Owner());
  for (const char* kind : {"StationaryEnemy", "EnemyTank"}) {
    EnemyMob& machine = SpawnEnemy(kind, At(0, 6));
    EXPECT_EQ(soldier.FindTarget(), &machine.Owner()) << kind;
    engine::DestroyNow(&machine.Owner());
  }
}

TEST_F(SoldiersTest, EnemiesChooseTheirTargetByItsKindAndDistance) {
  // Nearness isn't all that counts: a shooting enemy takes a recruit at 4 units but prefers the
  // player, who is 8 away, to one at 7. An anti-tank soldier takes a tank at 10 although the
  // player is nearer.
  const struct {
    const char* enemy;
    const char* other;  // stands beside the player, who is 8 units from the enemy
    float distance;
    bool isChosen;
  } cases[] = {{"ShootingEnemy", "mobs/Soldier/Soldier", 7, false},
               {"ShootingEnemy", "mobs/Soldier/Soldier", 4, true},
               {"ShootingEnemy", "vehicles/Tank/Tank", 6, false},
               {"AntiTankEnemy", "vehicles/Tank/Tank", 10, true},
               {"StationaryEnemy", "vehicles/Tank/Tank", 6, true},
               {"StationaryEnemy", "mobs/Soldier/Soldier", 10, false},
               {"EnemyTank", "mobs/Soldier/Soldier", 10, true}};
  health->invulnerability = true;
  for (const auto& row : cases) {
    PutPlayer(At(0, 0));
    EnemyMob& enemy = SpawnEnemy(row.enemy, At(0, 8));
    engine::Object& other = Combat::Spawn(*engine::Load<engine::Template>(row.other),
                                          At(row.distance, 8) + 1.3f * engine::Up);
    Play::Pass(0.3);
    EXPECT_EQ(enemy.FindTarget(), row.isChosen ? &other : &player->Owner())
        << row.enemy << " and " << row.other << " at " << row.distance;
    // Both must be gone at once, or they would be candidates in the next row.
    engine::DestroyNow(&enemy.Owner());
    engine::DestroyNow(&other);
  }
}

TEST_F(SoldiersTest, SoldiersWearAUniformUnlessTheyKeepTheirOwnLook) {
  for (const bool setRandomSuit : {true, false}) {
    auto& soldier = static_cast<ShootingEnemy&>(SpawnEnemy("ShootingEnemy", At(0, 10)));
    // The fields are set before time passes, so the soldier dresses with these values and not with
    // those of its template.
    soldier.setRandomSuit = setRandomSuit;
    // A new material is worn by nobody else, so finding this very pointer on a model proves that
    // the uniform was put on.
    soldier.uniform.clothes = {std::make_shared<engine::Material>()};
    Play::Pass(0.1);
    int dressedModels = 0;
    for (const auto* model : soldier.Owner().GetAllInChildren<engine::Model>())
      dressedModels += int(std::ranges::count(model->materials, soldier.uniform.clothes[0]));
    EXPECT_EQ(dressedModels > 0, setRandomSuit);
    engine::DestroyNow(&soldier.Owner());
  }
}

TEST_F(SoldiersTest, AntiTankSoldiersDamageParkedVehicles) {
  health->invulnerability = true;
  const auto& tank =
      *Combat::Spawn(*engine::Load<engine::Template>("vehicles/Tank/Tank"), At(7, 8) + engine::Up)
           .Get<Health>();
  SpawnEnemy("AntiTankEnemy", At(0, 9));
  Play::Pass(4);
  EXPECT_LT(tank.hp(), tank.maxHp);
}

TEST_F(SoldiersTest, TheBehaviourTreeNodesOfEnemiesFindAndShootThePlayer) {
  using namespace Common::BehaviourTrees;
  EnemyMob& enemy = SpawnEnemy("ShootingEnemy", At(0, 6));
  Play::Pass(0.05);
  // Otherwise the enemy's own behaviour tree would aim and shoot too, and the health lost couldn't
  // be credited to the node.
  enemy.DisableBehaviourTree(100);
  // The list begins with the enemy alone. It isn't a player, so the first tick fails; the search
  // reads this list anew, which lets the test add and remove the player.
  FindEnemiesInAttackRangeNode::Objects around{enemy.Owner()};
  FindEnemiesInAttackRangeNode find(enemy, Combat::IsPlayer, [&] { return around; });
  auto tick = [](Node& node) { return node.Update(), node.status; };
  EXPECT_EQ(tick(find), Status::FAILURE);
  around.emplace_back(player->Owner());
  EXPECT_EQ(tick(find), Status::SUCCESS);
  EXPECT_EQ(find.enemies.size(), 1u);
  around.clear();
  EXPECT_EQ(tick(find), Status::SUCCESS) << "the result is kept for half a second";
  // Two seconds are well beyond the half second for which a result is kept, so the node searches
  // again and finds the empty list.
  Play::Pass(2);
  EXPECT_EQ(tick(find), Status::FAILURE);

  const float before = health->hp();
  ShootPlayerNode shoot(enemy);
  EXPECT_EQ(tick(shoot), Status::SUCCESS);
  // The update just fires; the shot needs time to reach the player.
  Play::Pass(1);
  EXPECT_LT(health->hp(), before);
}

TEST_F(SoldiersTest, ANewMonsterDenSpawnsAllItsMonstersAtOnceButOnlyOnce) {
  constexpr int Den = 630;
  health->invulnerability = true;
  auto monsters = [] { return engine::FindAll<EnemyMob>(); };
  Play::Put(0, Floor + 1, 6, Den);
  Play::Pass(1);
  ASSERT_EQ(monsters().size(), 3u);
  // Without living monsters, any that appear after the rebuild must come from the den.
  for (EnemyMob* monster : monsters()) monster->Despawn();
  Play::Put(1, Floor + 1, 6, Stone);  // rebuilds its chunk
  Play::Pass(1);
  EXPECT_EQ(monsters().size(), 0u);

  // A limit of -1 means no limit. At one every 0.2 seconds, two seconds bring about ten monsters;
  // seven leaves room for a late start.
  const auto endless = engine::Template::FromText(
      R"(<object name="den"> <MonsterSource monsters="mobs/Zombie/Zombie" delay="0.2" maxMonsters="-1"/> </object>)",
      "endless den");
  Combat::Spawn(*endless, At(-6, 0) + 0.5f * engine::Up);
  Play::Pass(2);
  EXPECT_GE(monsters().size(), 7u);
}

TEST_F(SoldiersTest, ShellsExplodeAfterTheirShooterIsDestroyed) {
  for (int x = -3; x <= 3; ++x)  // a wall that stops shells which miss the player
    for (int y = 1; y <= 5; ++y) Play::Put(x, Floor + y, -2, Stone);
  EnemyMob& enemy = SpawnEnemy("AntiTankEnemy", At(0, 11));
  // Waits up to 4 seconds in steps of 0.02, short enough to catch a shell before it lands.
  for (int i = 0; i < 200 && !engine::FindFirst<Shell>(); ++i) Play::Pass(0.02);
  ASSERT_TRUE(engine::FindFirst<Shell>());
  // The shooter is destroyed while its shell is in the air, so the explosion can't rely on him.
  engine::DestroyNow(&enemy.Owner());
  Play::Pass(3);
  EXPECT_LT(health->hp(), 5);
  EXPECT_FALSE(engine::FindFirst<Shell>());
}

TEST_F(SoldiersTest, RecruitsFollowThePlayerAndAreStoredWithTheirWorld) {
  // The unusual health of 4 serves as a mark: a recruit created anew instead of loaded wouldn't
  // have it.
  SpawnEnemy("Soldier", At(3, 0)).Owner().Get<Health>()->SetHp(4);
  Play::Pass(0.5);
  // 80 units are far beyond the 23 allowed below, so the recruit must have come along.
  PutPlayer(At(80, 0));
  Play::Pass(5);
  auto soldiers = engine::FindAll<Soldier>();
  ASSERT_EQ(soldiers.size(), 1u);
  EXPECT_LT(glm::distance(soldiers[0]->groundPosition(), player->Feet()), 23);
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  Play::Enter(Play::Worlds().AddNewUserWorld("Elsewhere"));
  Play::Pass(2);
  // A recruit belongs to his world and doesn't go with the player, unlike a pet that was called to
  // come along.
  EXPECT_TRUE(engine::FindAll<Soldier>().empty());
  Play::Enter(home);
  Play::Pass(4);
  soldiers = engine::FindAll<Soldier>();
  ASSERT_EQ(soldiers.size(), 1u);
  EXPECT_EQ(soldiers[0]->Owner().Get<Health>()->hp(), 4);
}

}  // namespace
