// Tests of the edition with two armies: its sides, the player's soldiers, and the enemy's waves.
#include "combat/projectile.h"
#include "combat/weapons/armed_player.h"
#include "crafting/crafting_manager.h"
#include "mobs/army/soldiers.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_manager.h"
#include "nights/army_manager.h"
#include "player/input/mouse_look_controller.h"
#include "player/inventory/voxel_sprite.h"
#include "player/player.h"
#include "sky/sun_controller.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/core/engine.h"

namespace {
using engine::vec3;
using Gameplay::ArmyManager;

// The constructor starts the edition for each test at the choice of a side, so a test has to call
// Join before it can rely on a player, a tank or the recruit's recipe.
struct ArmyTest : Play::StoreTest {
  static constexpr int RecruitId = 752;
  ArmyTest() { Play::Start("army"); }

  static ArmyManager& Army() { return Play::Manager::Get<ArmyManager>(); }
  static CraftingManager& Crafting() { return Play::Manager::Get<CraftingManager>(); }
  static void Join(const std::string& side) {
    EXPECT_EQ(Play::Do("press " + side), "");
    Play::Pass(1);
    EXPECT_TRUE(States::IsPlaying());
  }
  // Counts matches instead of looking for one, so that a recipe listed for both sides at once
  // would give 2 and fail the tests that expect 1.
  static int RecipesOfTheSide() {
    return int(std::ranges::count(Crafting().GetCraftableList(), RecruitId, &Craftable::id));
  }
  static std::string Picture() {
    const Craftable* recruit = Crafting().GetCraftable(RecruitId);
    return recruit ? recruit->GetGraphic()->path : "none";
  }
  static void WaitForWorld() { Play::Pass(6); }
};

TEST_F(ArmyTest, ThePlayerChoosesASideOnceInEachWorld) {
  EXPECT_EQ(Play::Do("screen"), "States.ChooseFactionState");
  EXPECT_EQ(RecipesOfTheSide(), 0);
  Join("westButton");
  EXPECT_EQ(RecipesOfTheSide(), 1);
  EXPECT_EQ(Picture(), "mobs/icons/ShootingEnemy");
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;

  Play::Worlds().ChangeWorld(Play::Worlds().AddNewUserWorld("Elsewhere"), true);
  WaitForWorld();
  EXPECT_EQ(Play::Do("screen"), "States.ChooseFactionState") << "another world, another side";
  EXPECT_EQ(RecipesOfTheSide(), 0);
  Join("eastButton");
  EXPECT_TRUE(VehicleController::Driven()) << "each world has a tank for him";
  EXPECT_EQ(RecipesOfTheSide(), 1);
  EXPECT_EQ(Picture(), "mobs/icons/Soldier");

  Play::Worlds().ChangeWorld(home, true);
  WaitForWorld();
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(RecipesOfTheSide(), 1);
  EXPECT_EQ(Picture(), "mobs/icons/ShootingEnemy");

  Play::Worlds().RestartCurrentWorld();
  WaitForWorld();
  EXPECT_TRUE(States::IsPlaying()) << "he is still on it";
  EXPECT_EQ(Picture(), "mobs/icons/ShootingEnemy");
  const auto block = std::uint16_t(Crafting().GetCraftable(RecruitId)->blockId);
  EXPECT_EQ(VoxelSprite::GetVoxelSprite(block)->path, Picture()) << "the recruit in the hand";

  // The side is stored under the world's id, and "sunset" is the value that the west button leaves
  // there. Deleting the world has to remove the key as well.
  EXPECT_EQ(engine::Store::GetText(home + ".faction"), "sunset");
  Play::Worlds().DeleteWorld(home);
  EXPECT_FALSE(engine::Store::Has(home + ".faction"));
}

TEST_F(ArmyTest, RecruitsComeFromTheInventoryAndFromTheVillage) {
  Join("eastButton");
  // Driven() is null for a player on foot. He gets out and has a second to land before his feet
  // are measured, since the cells used below are counted from them.
  if (auto* tank = VehicleController::Driven()) tank->StopUsing();
  Play::Pass(1);
  const vec3 feet = Player::get()->Feet();
  // Tries to place a recruit's block 3.5 above the feet, shifted along x, and returns whether the
  // placement was accepted, so the same helper serves for the refusal at the end.
  auto place = [&](int offset) {
    const auto cell = Dunmarl::Engine::PositionToVoxelInfo(feet + vec3(offset, 3.5f, 0));
    return Dunmarl::Voxel::PlaceBlock(cell,
                                      std::uint16_t(Crafting().GetCraftable(RecruitId)->blockId));
  };
  EXPECT_TRUE(place(1));
  Play::Pass(0.5);
  auto soldiers = engine::FindAll<Soldier>();
  ASSERT_EQ(soldiers.size(), 1u);
  EXPECT_FALSE(Combat::IsEnemy(soldiers[0]->Owner()));

  Mob* person = MobsManager::get()->Spawn(
      {.kind = MobsContainer::GetMobByName("Person"), .position = feet + vec3(2, 0, 0)});
  ASSERT_TRUE(person);
  // A Ref tests false once its mob is gone, which a plain pointer could not tell. The person must
  // be gone within five tamings, and a second soldier must be there in its place.
  engine::Ref<Mob> somebody = person;
  for (int i = 0; i < 5 && somebody; ++i) {
    somebody->Owner().Get<Pettable>()->Tame();
    EXPECT_TRUE(somebody->Owner().Find("orders")) << "shown instead of hearts";
    Play::Pass(0.3);
  }
  EXPECT_FALSE(somebody);
  EXPECT_EQ(engine::FindAll<Soldier>().size(), 2u);

  // Two soldiers exist already, so the count starts at 2: with a limit of 5, for example, i takes
  // the values 2, 3 and 4, and the next placement must fail.
  for (int i = 2; i < Army().mostRecruits; ++i) {
    EXPECT_TRUE(place(1));
    Play::Pass(0.3);
  }
  EXPECT_FALSE(place(1)) << "the squad is full";
  Play::Pass(0.3);
  EXPECT_EQ(int(engine::FindAll<Soldier>().size()), Army().mostRecruits);

  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  // The new world comes first in the list, so home is left without saving on the first pass and
  // entered again on the second.
  for (const std::string& world : {Play::Worlds().AddNewUserWorld("Elsewhere"), home}) {
    Play::Worlds().ChangeWorld(world, false);
    WaitForWorld();
  }
  EXPECT_EQ(int(engine::FindAll<Soldier>().size()), Army().mostRecruits)
      << "they were paid for, so they stay in a world that is left unsaved";
}

TEST_F(ArmyTest, SoldiersAndTanksHaveTheColoursOfTheirSide) {
  auto helmet = [](const Mob& soldier) {
    return soldier.Owner().Find("helmet")->Get<engine::Model>()->mesh->path;
  };
  auto spawn = [](const char* kind) {
    Mob* mob = MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName(kind),
                                          .position = Player::get()->Feet() + 3.0f * engine::Up});
    Play::Pass(0.1);
    return mob;
  };
  Join("westButton");
  EXPECT_EQ(helmet(*spawn("Soldier")), "mobs/army/other-helmet");
  EXPECT_EQ(helmet(*spawn("ShootingEnemy")), "mobs/army/helmet");
  const auto hull = spawn("EnemyTank")->Owner().GetInChildren<engine::Model>()->mesh;
  const auto original = engine::Load<engine::Mesh>("mobs/EnemyTank/hull");
  // Equal vertex counts show that the repainted hull still has the shape of the loaded one, so
  // vertex 0 is the same point in both and its two colours can be compared.
  ASSERT_EQ(hull->vertices.size(), original->vertices.size());
  EXPECT_FALSE(hull->vertices[0].color == original->vertices[0].color) << "their tanks, too";
  const auto own = VehicleController::Driven()->Owner().Find("chassis")->Get<engine::Model>()->mesh;
  EXPECT_FALSE(own->vertices[0].color ==
               engine::Load<engine::Mesh>("vehicles/Tank/hull")->vertices[0].color);
}

TEST_F(ArmyTest, ALostTankIsRestoredWhenTheNightIsRetried) {
  Join("eastButton");
  auto& sun = *engine::FindFirst<SunController>();
  sun.SetCurrentTimeOfDay(sun.nightStartTime + 0.001f);
  Play::Pass(1);
  ASSERT_TRUE(VehicleController::Driven());
  VehicleController::Driven()->Wreck();
  Play::Pass(1);
  EXPECT_FALSE(VehicleController::Driven()) << "lost for this night";
  Army().RestartNight();
  Play::Pass(1);
  ASSERT_TRUE(VehicleController::Driven());

  // Asks for the driven tank at each call, because a restart may seat the player in another one
  // and a kept pointer could then be stale.
  auto tank = [] { return VehicleController::Driven()->Owner().Get<Health>(); };
  tank()->SetHp(7);
  Army().RestartNight();
  Play::Pass(1);
  ASSERT_TRUE(VehicleController::Driven());
  EXPECT_EQ(tank()->hp(), tank()->maxHp) << "as it was at dusk";

  VehicleController::Driven()->Wreck();
  Play::Pass(1);
  // Through the reference to the base class the name is looked up in SurvivalManager; if the
  // method is virtual, an override in ArmyManager still runs.
  static_cast<Gameplay::SurvivalManager&>(Army()).RestartAtDayOne();
  Play::Pass(1);
  EXPECT_TRUE(VehicleController::Driven()) << "day 1 begins in a tank";
}

TEST_F(ArmyTest, FightsTakePlaceByDayAndIfConfiguredAlsoAtNight) {
  Join("eastButton");
  auto& sun = *engine::FindFirst<SunController>();
  const auto enemies = [] {
    return std::ranges::count_if(MobsManager::get()->spawnedMobs(),
                                 [](const auto& mob) { return Combat::IsEnemy(mob->Owner()); });
  };
  sun.SetCurrentTimeOfDay(0.5f);
  Army().fightAtNight = false;
  Play::Pass(1);
  // With fightAtNight false the fight belongs to the day: nightActivated() is true at 0.5 and
  // false at 0.95, and passing from one to the other counts as one finished night.
  EXPECT_TRUE(Army().nightActivated());
  sun.SetCurrentTimeOfDay(0.95f);
  Play::Pass(1);
  EXPECT_FALSE(Army().nightActivated());
  EXPECT_EQ(Army().nights(), 1);

  // Goes through another day with dayNightCycleLite on. Enemies must then be there although
  // nightActivated() is false, and nights() must stay at 1, as no new wave may be counted.
  Army().dayNightCycleLite = true;
  Play::Pass(5);
  sun.SetCurrentTimeOfDay(0.5f);
  Play::Pass(5);
  sun.SetCurrentTimeOfDay(0.95f);
  Play::Pass(30);
  EXPECT_FALSE(Army().nightActivated());
  EXPECT_GT(enemies(), 0) << "they come in both halves of the day";
  EXPECT_EQ(Army().nights(), 1) << "and it is always the same wave";
}

TEST_F(ArmyTest, AGunThatCantSeeThePlayerMovesElsewhere) {
  Join("eastButton");
  if (auto* tank = VehicleController::Driven()) tank->StopUsing();
  Player::get()->SetDown({-17, 17, 78}, 270);  // with open ground behind the player
  const vec3 den = glm::round(Player::get()->Feet() + vec3(0, 6, -16));
  // The shell is five cells wide each way. It encloses x and z from -1 to 1 and y from 0 to 2, 27
  // cells that are left as they were.
  for (int x = -2; x <= 2; ++x)  // a closed box, from which the gun can't see the player
    for (int y = -1; y <= 3; ++y)
      for (int z = -2; z <= 2; ++z)
        if (std::abs(x) == 2 || std::abs(z) == 2 || y == -1 || y == 3)
          Play::Put(int(den.x) + x, int(den.y) + y, int(den.z) + z, 5);
  Play::Pass(0.5);
  const engine::Ref<Mob> gun =
      *MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName("StationaryEnemy"),
                                  .position = den - engine::Up * 0.5f});
  // The farthest corner of the box's floor is about 2.2 from den, so a gun that merely shifts
  // about on it still counts as being at home.
  auto isAtHome = [&] { return glm::distance(gun->groundPosition(), den) < 3; };
  Play::Pass(5);
  ASSERT_TRUE(gun);
  EXPECT_TRUE(isAtHome()) << "it doesn't move at once";
  Play::Pass(40);
  ASSERT_TRUE(gun);
  EXPECT_FALSE(isAtHome());
}

/// At night, bombs also fall on a player who stays on foot.
TEST_F(ArmyTest, BombsHurtThePlayerButDestroyNoBlocks) {
  Join("westButton");
  if (auto* tank = VehicleController::Driven()) tank->StopUsing();
  Play::Pass(1);
  const Player& player = *Player::get();
  auto& health = *player.Owner().Get<Health>();
  const vec3 feet = player.Feet(), ground = feet - engine::Up * 0.5f;
  const auto block = Dunmarl::Engine::PositionToVoxelInfo(ground).GetVoxel();
  const vec3 above = feet + engine::Up * 15.0f + player.Owner().Forward() * 2.0f;
  const float before = health.hp();
  const auto paper = engine::Load<engine::Template>("weapons/paper-bomb");
  Combat::Spawn(*paper, above).Get<Shell>()->Launch(above, vec3(0));
  Play::Pass(2.5);
  // Without this, a bomb still in the air would let the comparison of the blocks succeed for
  // nothing.
  EXPECT_FALSE(engine::FindFirst<Shell>());
  EXPECT_LT(health.hp(), before);
  EXPECT_EQ(Dunmarl::Engine::PositionToVoxelInfo(ground).GetVoxel(), block);

  health.invulnerability = true;
  Play::Do("daytime 0.9");
  auto falls = [] {
    return std::ranges::any_of(engine::FindAll<Shell>(), [](const Shell* shell) {
      return shell->Owner().TemplateName() == "paper-bomb";
    });
  };
  // Looks ten times a second for up to 60 seconds, because a bomb is gone again soon after it
  // appears.
  for (int i = 0; i < 600 && !falls(); ++i) Play::Pass(0.1);
  EXPECT_TRUE(falls()) << "he stands there on foot since nightfall";
}

/// The player stands still and shoots at the nearest enemy.
TEST_F(ArmyTest, WavesGrowAndCanBeBeaten) {
  Join("eastButton");
  if (auto* tank = VehicleController::Driven()) tank->StopUsing();
  Player::get()->Owner().Get<Health>()->invulnerability = true;
  auto& sun = *engine::FindFirst<SunController>();
  auto* look = Player::get()->Owner().GetInChildren<GameUI::MouseLookController>();
  std::vector<std::size_t> waveSizes;
  for (int wave = 0; wave < 3; ++wave) {
    sun.SetCurrentTimeOfDay(sun.nightStartTime - 0.001f);
    std::vector<engine::Ref<Mob>> enemies;
    int seconds = 0;
    for (; seconds < 400 && Army().nights() == wave; ++seconds) {
      engine::Ref<Mob> nearest;
      auto distance = [](const Mob& mob) {
        return glm::distance(mob.groundPosition(), Player::get()->Feet());
      };
      for (const auto& mob : MobsManager::get()->spawnedMobs()) {
        if (!Combat::IsEnemy(mob->Owner())) continue;
        // Enrolled before the test for death, so that an enemy already dead when first seen still
        // counts towards the size of the wave.
        if (std::ranges::find(enemies, mob) == enemies.end()) enemies.push_back(mob);
        if (mob->Owner().Get<Health>()->IsDead()) continue;
        if (!nearest || distance(*mob) < distance(*nearest)) nearest = mob;
      }
      // Aims three times, since the enemy can move on while time passes. The Ref is tested again
      // each time because the enemy can also vanish meanwhile.
      for (int i = 0; i < 3 && nearest; ++i) {
        const Aim aim = Aim::OfPlayer();
        const vec3 middle = nearest->groundPosition() + engine::Up * (nearest->Height() / 2);
        const vec3 target = engine::ToEuler(engine::LookRotation(middle - aim.from)),
                   now = engine::ToEuler(engine::LookRotation(aim.direction));
        // std::remainder brings the difference into -180 to 180 degrees, the shorter way round:
        // from 10 to 350 it gives -20, not 340. The vertical difference is taken the other way
        // round, as Turn counts it with the opposite sign.
        look->Turn(
            {std::remainder(target.y - now.y, 360.0f), std::remainder(now.x - target.x, 360.0f)});
        Play::Pass(0.1);
      }
      Play::Do("hold MouseLeft 0.4");
      Play::Pass(0.3);
    }
    EXPECT_EQ(Army().nights(), wave + 1);
    waveSizes.push_back(enemies.size());
  }
  EXPECT_EQ(waveSizes, (std::vector<std::size_t>{6, 8, 9}));
}
}  // namespace
