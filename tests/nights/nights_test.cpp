// Tests of the edition with monsters at night: its nights, its days and the player's deaths.
#include <set>

#include "combat/weapons/armed_player.h"
#include "common/scene/camera_handle.h"
#include "engine/canvas/text.h"
#include "guides/generic_tutorial.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_manager.h"
#include "nights/hunger.h"
#include "nights/survival_manager.h"
#include "player/inventory/player_data.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "quests/quest_manager.h"
#include "quests/quest_targets.h"
#include "screens/loading/loading_state.h"
#include "sky/sun_controller.h"
#include "tests/player/riding.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/core/standing.h"
#include "voxel/types/collectible_voxel.h"

namespace {
using engine::vec3;
using Gameplay::SurvivalManager, Gameplay::Turn;

// A night below the number of waves uses its own wave with loop 0. Later nights repeat what
// follows the initial waves: of 5 waves with 2 initial ones, night 5 falls on wave 2 in loop 1,
// and night 8 on wave 2 again in loop 2. At least one wave stays in the loop, so 2 waves with 2
// initial ones repeat wave 1, and a count of 0 waves is treated like 1.
TEST(Waves, TheLastWavesRepeatForever) {
  const struct {
    int night, waves, initial, wave, loop;
  } cases[] = {{0, 5, 2, 0, 0}, {4, 5, 2, 4, 0}, {5, 5, 2, 2, 1}, {7, 5, 2, 4, 1}, {8, 5, 2, 2, 2},
               {3, 1, 0, 0, 3}, {9, 2, 2, 1, 8}, {2, 1, 5, 0, 2}, {1, 0, 0, 0, 1}};
  for (const auto& test : cases) {
    const Turn turn = Turn::Of(test.night, test.waves, test.initial);
    EXPECT_EQ(turn.wave, test.wave) << "night " << test.night << " of " << test.waves;
    EXPECT_EQ(turn.loop, test.loop) << "night " << test.night << " of " << test.waves;
  }
}

struct Nights : Play::StoreTest {
  Nights() { Play::Start("monster-nights"); }

  // These helpers look their object up at each call, since a test may enter another world, where a
  // kept reference would be to the old one. They follow the pointers unchecked, so a player and a
  // sun must exist.
  static SurvivalManager& Manager() { return Play::Manager::Get<SurvivalManager>(); }
  static Health& Hp() { return *Player::get()->Owner().Get<Health>(); }
  static SunController& Sun() { return *engine::FindFirst<SunController>(); }
  // Sets the clock just short of the given time and lets it run across, so that the change of
  // phase happens in play and isn't jumped over. Dusk, dawn and dusk in turn therefore make up one
  // finished night and the start of the next.
  static void PassUntil(float time) {
    Sun().SetCurrentTimeOfDay(time - 0.0005f);
    Play::Pass(1);
  }
  static int Enemies() {
    return int(std::ranges::count_if(MobsManager::get()->spawnedMobs(), [](const auto& mob) {
      return Combat::IsEnemy(mob->Owner());
    }));
  }
  /// Returns a line of the banner with the last mission; empty if there is none.
  static std::string MissionText(int line) {
    const engine::Object* mission = engine::FindObject("mission");
    return mission ? mission->Child(line).GetInChildren<engine::Text>()->text : "";
  }
  /// Kills the player, and declines the offer to get up on the spot.
  static void DieAndGiveUp() {
    // Set to false first for tests that made the player invulnerable, and not given back here, so
    // what follows is played with a mortal player.
    Hp().invulnerability = false;
    Hp().SetHp(0);
    Play::Pass(0.3);
    if (Player::get() && engine::FindFirst<SurvivalManager>()) Press("leftButton");
  }
  static void Press(const std::string& button) {
    EXPECT_EQ(Play::Do("press " + button), "") << button;
    Play::Pass(0.3);
  }
};

/// The player can't fly or collect fish in this edition, so no quest may ask for that.
TEST_F(Nights, QuestsAskOnlyForWhatThePlayerCanDo) {
  const auto& kinds = Play::Manager::Get<QuestManager>().worldsQuests.rules.kinds;
  // Keeps the test from passing on an empty or nearly empty list, for which the loop would check
  // little or nothing.
  EXPECT_GT(kinds.size(), 10u);
  for (const QuestKind& kind : kinds) {
    const std::string_view name = engine::NameOf(kind.questType);
    EXPECT_TRUE(name != "FlyDistance" && name != "XCollectionPoints" &&
                name.find("Fish") == name.npos)
        << name;
  }
  static constexpr int Bow = 336;
  auto isWanted = [] {
    return std::ranges::count(QuestTargets::InReach(ParameterType::Craftable), Bow) > 0;
  };
  EXPECT_TRUE(isWanted());
  PlayerData::get().playerItems.AddCraftable(Bow, 1);
  EXPECT_FALSE(isWanted()) << "the player needs no second bow";
}

TEST_F(Nights, MonstersComeAtDuskAndDisappearAtDawn) {
  Hp().invulnerability = true;
  Manager().patience = 0;  // an invulnerable player would look like one who hides
  EXPECT_EQ(ArmedPlayer::get()->weapon(), nullptr);
  PassUntil(Sun().nightStartTime);
  ASSERT_TRUE(Manager().nightActivated());
  EXPECT_NE(ArmedPlayer::get()->weapon(), nullptr);
  const std::string mission = MissionText(1);
  EXPECT_TRUE(mission.starts_with('"') && mission.ends_with('"')) << mission;
  EXPECT_NE(MissionText(2), "");
  int maxEnemies = 0;
  for (int i = 0; i < 140; ++i) {
    Play::Pass(1);
    maxEnemies = std::max(maxEnemies, Enemies());
  }
  EXPECT_LE(maxEnemies, 3);
  EXPECT_GE(maxEnemies, 2) << "one may have fallen into the lake before the last one came";
  // The banner must change within the second around dawn; the end of the night, the loss of the
  // weapon and the vanishing of the enemies have four seconds more.
  PassUntil(Sun().dayStartTime);
  EXPECT_NE(MissionText(1), mission);
  Play::Pass(4);
  EXPECT_FALSE(Manager().nightActivated());
  EXPECT_EQ(ArmedPlayer::get()->weapon(), nullptr);
  EXPECT_EQ(Enemies(), 0);
  EXPECT_EQ(Manager().nights(), 1);
}

/// The player is in a lake that is deeper than the ground around it.
TEST_F(Nights, MonstersReachAPlayerInTheWater) {
  Hp().invulnerability = true;
  const vec3 feet = glm::round(Player::get()->Feet());
  // Digs 19 by 19 cells: the seven layers below the feet become water and the six from the feet
  // upwards are emptied, so that nothing juts into the lake.
  constexpr int Water = 12, HalfWidth = 9, Depth = 7;
  for (int x = -HalfWidth; x <= HalfWidth; ++x)
    for (int z = -HalfWidth; z <= HalfWidth; ++z)
      for (int y = -Depth; y < 6; ++y)
        Play::Put(int(feet.x) + x, int(feet.y) + y, int(feet.z) + z, y < 0 ? Water : 0);
  PassUntil(Sun().nightStartTime);
  int maxEnemies = 0;
  for (int i = 0; i < 20; ++i) {
    Play::Pass(1);
    maxEnemies = std::max(maxEnemies, Enemies());
  }
  EXPECT_EQ(maxEnemies, 1);
}

TEST_F(Nights, TimePassesQuicklyOnceAllMonstersAreBeaten) {
  Hp().invulnerability = true;
  PassUntil(Sun().nightStartTime);
  int seconds = 0, beaten = 0;
  for (; seconds < 200 && Manager().nightActivated(); ++seconds) {
    // Beats each enemy within about a second of its coming. A body that is still there in the next
    // round is passed over as dead, so beaten counts enemies and not blows.
    for (const auto& mob : MobsManager::get()->spawnedMobs())
      if (auto& health = *mob->Owner().Get<Health>();
          Combat::IsEnemy(mob->Owner()) && !health.IsDead()) {
        health.SetHp(0);
        ++beaten;
      }
    Play::Pass(1);
  }
  EXPECT_EQ(beaten, 3) << "the whole wave must have spawned";
  EXPECT_LT(seconds, 90) << "the rest of the night is shortened";
  EXPECT_EQ(Manager().nights(), 1);
  EXPECT_EQ(Sun().timeMultiplier, 1);
}

TEST_F(Nights, MonstersKillAPlayerWhoDoesNothing) {
  PassUntil(Sun().nightStartTime);
  for (int i = 0; i < 230 && States::IsPlaying(); ++i) Play::Pass(1);
  EXPECT_FALSE(States::IsPlaying()) << Play::Do("creatures Zombie") << " is the nearest to "
                                    << Play::Do("object Player position");
}

/// The player builds a closed house, and does nothing else all night.
TEST_F(Nights, MonstersCantHurtAPlayerInAClosedHouse) {
  // Half a block above the feet is the middle of the cell they are in, and rounding gives its
  // whole coordinates. SetDown later takes the half off again to put the feet on the floor.
  const vec3 middle = glm::round(Player::get()->Feet() + engine::Up * 0.5f);
  constexpr int Dirt = 1, HalfWidth = 2, Height = 4;
  // With these sizes the house is five cells wide and high, with a floor at y = -1 and a roof at y
  // = 3. The 27 cells inside are cleared, or terrain could be left in the room.
  for (int x = -HalfWidth; x <= HalfWidth; ++x)
    for (int z = -HalfWidth; z <= HalfWidth; ++z)
      for (int y = -1; y < Height; ++y) {
        const bool isWall =
            std::abs(x) == HalfWidth || std::abs(z) == HalfWidth || y < 0 || y == Height - 1;
        Play::Put(int(middle.x) + x, int(middle.y) + y, int(middle.z) + z, isWall ? Dirt : 0);
      }
  Player::get()->SetDown(middle - engine::Up * 0.5f);
  PassUntil(Sun().nightStartTime);
  int maxEnemies = 0, seconds = 0;
  for (; seconds < 300 && Manager().nightActivated() && States::IsPlaying(); ++seconds) {
    Play::Pass(1);
    maxEnemies = std::max(maxEnemies, Enemies());
  }
  EXPECT_EQ(maxEnemies, 3);
  EXPECT_LT(seconds, 120) << "they don't keep him waiting until dawn";
  // One finished night shows that the loop ended with the dawn and not with the player's death or
  // the limit of 300 seconds.
  EXPECT_EQ(Manager().nights(), 1);
  EXPECT_EQ(Hp().hp(), Hp().maxHp);
}

/// The player waits at the bottom of a shaft, which no monster can reach.
TEST_F(Nights, TheNightPassesQuicklyForAPlayerInADeepShaft) {
  const vec3 feet = glm::round(Player::get()->Feet() + engine::Up * 0.5f);
  constexpr int Stone = 5, Depth = 14;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z)
      for (int y = -Depth; y < 0; ++y)
        Play::Put(int(feet.x) + x, int(feet.y) + y, int(feet.z) + z,
                  x || z || y == -Depth ? Stone : 0);
  // The stone at the bottom is centred 14 below the starting cell, so its top, where the player is
  // put, is 13.5 below. The shaft has stone walls on its four sides and stays open at the top.
  Player::get()->SetDown(feet - engine::Up * (Depth - 0.5f));
  PassUntil(Sun().nightStartTime);
  int seconds = 0;
  for (; seconds < 300 && Manager().nightActivated() && States::IsPlaying(); ++seconds)
    Play::Pass(1);
  EXPECT_LT(seconds, 120);
  EXPECT_EQ(Manager().nights(), 1);
  EXPECT_EQ(Hp().hp(), Hp().maxHp);
}

/// The player hides in a closed cave, deep below a meadow.
TEST_F(Nights, MonstersGatherAboveAPlayerWhoHasDugIn) {
  const vec3 ground = glm::round(Player::get()->Feet() - engine::Up * 0.5f);
  const int x = int(ground.x), y = int(ground.y), z = int(ground.z);
  constexpr int Depth = 9;
  // Two cells are hollowed out, nine and eight below the top block, and the player stands on the
  // floor of the lower one. The top block and the seven beneath it, down to y - 7, stay above him.
  Play::Put(x, y - Depth, z, 0);
  Play::Put(x, y - Depth + 1, z, 0);
  Player::get()->SetDown(ground - engine::Up * (Depth + 0.5f));
  PassUntil(Sun().nightStartTime);
  float nearest = INFINITY;
  for (int seconds = 0; seconds < 60; ++seconds) {
    Play::Pass(1);
    for (const Mob* mob : Gameplay::Enemies())
      nearest = std::min(nearest, glm::distance(mob->groundPosition(), ground + engine::Up * 0.5f));
  }
  EXPECT_LT(nearest, 1);
  EXPECT_TRUE(Manager().nightActivated()) << "they must have time to try";
  Play::Do(engine::Join("creature Digger ", x, " ", y + 1, " ", z));
  Play::Pass(8);
  EXPECT_EQ(Play::Cell(x, y - 1, z), 0) << "a digger digs down to him";
}

TEST_F(Nights, TheWarningOfTheNightEndsAGuideThatWouldCoverIt) {
  Play::Do("send FirstSteps Start");
  Play::Pass(0.3);
  const auto& guide = *engine::FindFirst<GenericTutorial>();
  ASSERT_TRUE(guide.IsRunning());
  PassUntil(Sun().nightComingTime);
  EXPECT_FALSE(guide.IsRunning());
}

TEST_F(Nights, AButtonHeldAtNightfallDoesNotShoot) {
  // The button stays down for four seconds. Three have passed when the ammunition is read, so it
  // is still held; two more let it go, and the new press afterwards must fire.
  Play::Do("hold MouseLeft 4");
  PassUntil(Sun().nightStartTime);
  Play::Pass(2);
  ASSERT_NE(ArmedPlayer::get()->weapon(), nullptr);
  const auto ammo = ArmedPlayer::get()->weapon()->ammo();
  EXPECT_EQ(ammo.left, ammo.max);
  Play::Pass(2);
  Play::Do("hold MouseLeft 0.1");
  Play::Pass(0.3);
  EXPECT_LT(ArmedPlayer::get()->weapon()->ammo().left, ammo.max);
}

TEST_F(Nights, AfterDeathThePlayerCanRetryGiveUpOrRestart) {
  const vec3 home = Player::get()->Feet();
  const int x = int(home.x) + 2, y = int(home.y) + 5, z = int(home.z);
  // This block marks the world through the three ways out: it must outlast a retry and giving up,
  // and be gone after a restart.
  Play::Put(x, y, z, 5);
  // One night is completed first, so that the retry has to bring back the second night with
  // nights() at 1, which a start from the beginning would show as 0.
  PassUntil(Sun().nightStartTime);
  PassUntil(Sun().dayStartTime);
  PassUntil(Sun().nightStartTime);
  Hp().invulnerability = true;
  Play::Pass(20);
  EXPECT_GT(Enemies(), 0);
  auto& quiver = *Player::get()->Owner().Get<Inventory>();
  const int arrows = quiver.GetQuantity(599);
  quiver.RemoveItem(599, 7);

  DieAndGiveUp();
  auto middleOf = [](const char* button) {
    return engine::FindObject(button)->Get<engine::Area>()->OnScreen().Center();
  };
  const auto tryAgain = middleOf("loadLastSaveButton");
  int taps = 0;
  // Clicks at the place of the button ten times a second, until one click has closed the screen.
  // That must be the sixth or a later one, but come before the thirtieth.
  for (; Play::Do("screen") == "States.GameOverState" && taps < 30; ++taps) {
    Play::Do(engine::Join("click ", tryAgain.x, " ", tryAgain.y));
    Play::Pass(0.1);
  }
  EXPECT_GT(taps, 5) << "the first ones may have been shots";
  EXPECT_LT(taps, 30);
  Play::Pass(0.3);
  EXPECT_TRUE(Manager().nightActivated());
  EXPECT_EQ(Manager().nights(), 1);
  EXPECT_LT(Manager().PhaseProgress(), 0.05f);
  EXPECT_EQ(Hp().hp(), Hp().maxHp);
  EXPECT_EQ(quiver.GetQuantity(599), arrows) << "what he shot in vain";
  EXPECT_EQ(Play::Cell(x, y, z), 5);

  const WorldPlayerPrefs& stored = WorldPlayerPrefs::get();
  // The default of -1 can't be mistaken for a stored value, so a 0 for loopIteration means that
  // the key was really written.
  EXPECT_EQ(stored.GetInt("totalWaves", -1), 1);
  EXPECT_EQ(stored.GetInt("wave", -1), 1);
  EXPECT_EQ(stored.GetInt("loopIteration", -1), 0);
  EXPECT_EQ(stored.GetInt("inventory.599", -1), arrows);
  EXPECT_EQ(stored.GetFloat("player.health", -1), Hp().maxHp);

  quiver.RemoveItem(599, arrows);
  DieAndGiveUp();
  const auto giveUp = middleOf("returnToMenuButton");
  Press("returnToMenuButton");
  const auto red = middleOf("rightButton");
  auto shoot = [](engine::vec2 at, int times, double pause) {
    for (int i = 0; i < times; ++i) {
      Play::Do(engine::Join("click ", at.x, " ", at.y));
      Play::Pass(pause);
    }
    EXPECT_EQ(Play::Do("screen"), "States.GenericPopupTitleState") << "he gives nothing up";
  };
  // Twenty quick clicks on the red button, and then five slower ones where the button that opened
  // this popup was, must leave it open. The single press after them is accepted.
  shoot(red, 20, 0.1);
  shoot(giveUp, 5, 0.7);
  Press("rightButton");
  Play::Pass(1);
  EXPECT_FALSE(States::IsWorldOpen());
  Play::Manager::Get<Play::StateMachineManager>().SetState<States::LoadLevelState>();
  Play::Pass(6);
  ASSERT_TRUE(States::IsPlaying());
  // Giving up starts the nights and the arrows afresh but keeps what was built. The inventory is
  // asked for again, since the earlier reference belongs to the player of the closed world.
  EXPECT_EQ(Manager().nights(), 0);
  EXPECT_FALSE(Manager().nightActivated());
  EXPECT_EQ(Player::get()->Owner().Get<Inventory>()->GetQuantity(599), 20);
  EXPECT_EQ(Play::Cell(x, y, z), 5);

  PassUntil(Sun().nightStartTime);
  DieAndGiveUp();
  Press("restartGameButton");
  Play::Do("hold Enter 0.1");
  Play::Pass(0.6);
  EXPECT_EQ(Play::Do("screen"), "States.GenericPopupTitleState") << "Enter is for \"Try again\"";
  Press("rightButton");
  Play::Pass(6);
  ASSERT_TRUE(States::IsPlaying());
  EXPECT_EQ(Manager().nights(), 0);
  EXPECT_EQ(Play::Cell(x, y, z), 0);
}

TEST_F(Nights, RetryingANightNeverPutsThePlayerOntoTheRoof) {
  const vec3 home = Player::get()->Feet();
  const int x = int(std::round(home.x)), y = int(std::round(home.y + 0.5f)),
            z = int(std::round(home.z));
  // Lays a roof of nine blocks, i % 3 choosing x and i / 3 choosing z, so i = 5 lands at x + 1, z.
  // Two cells stay free beneath it, and its top lies three blocks above the feet, far outside the
  // 0.3 allowed.
  for (int i = 0; i < 9; ++i) Play::Put(x + i % 3 - 1, y + 2, z + i / 3 - 1, 5);
  PassUntil(Sun().nightStartTime);
  for (int night = 0; night < 5; ++night) {
    Player::get()->Push({6, 3, 0});  // the push of the hit that kills the player
    DieAndGiveUp();
    Press("loadLastSaveButton");
    EXPECT_LT(glm::distance(Player::get()->Feet(), home), 0.3f) << night;
  }
}

TEST_F(Nights, RetryingANightRestoresExactlyTheEquipmentOfDusk) {
  constexpr int VestId = 390, Thrower = 6;
  auto putOnVest = [] {
    CraftingCatalogue::get().GetCraftable(VestId)->CustomItem()->OnUseAction(VestId);
  };
  // The two replies are joined into one text: "01" means no vest and one grenade, "12" one vest
  // and two grenades. Both counts have to stay below ten to be told apart.
  auto useUpAVestAndAGrenade = [&] {
    putOnVest();
    ArmedPlayer::get()->EquipWeaponWithId(Thrower);
    Play::Pass(0.3);
    Play::Do("hold MouseLeft 0.1");
    Play::Pass(0.6);
    EXPECT_EQ(Play::Do("have Vest") + Play::Do("have Grenade"), "01");
  };
  auto expectAsAtDusk = [](const char* after) {
    EXPECT_EQ(Play::Do("have Vest") + Play::Do("have Grenade"), "12") << after;
    EXPECT_EQ(ArmedPlayer::get()->vest().armor, 0) << after;
  };
  Play::Do("have Vest 1");
  Play::Do("have Grenade 2");
  PassUntil(Sun().nightStartTime);
  useUpAVestAndAGrenade();
  Hp().OnHit(100);
  // Nothing is used up between the two deaths, so the second round shows that the first retry left
  // the stored equipment of dusk intact.
  for (const char* after : {"the first death", "the second death"}) {
    DieAndGiveUp();
    Press("loadLastSaveButton");
    expectAsAtDusk(after);
  }

  useUpAVestAndAGrenade();
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  const std::string elsewhere = Play::Worlds().AddNewUserWorld("Elsewhere");
  for (const bool save : {true, false}) {
    Play::Enter(elsewhere, save);
    Play::Enter(home);
    Play::Pass(2);
    expectAsAtDusk(save ? "leaving the night" : "leaving it unsaved");
  }
}

TEST_F(Nights, TheGameOverScreenNamesTheCauseOfDeath) {
  auto shown = [](const char* name) { return engine::FindObject(name)->Get<engine::Text>()->text; };
  // 1.1 days are shown as one day and two hours, as the 0.1 makes 2.4 hours. The value has to be
  // stored before the death whose screen shows it.
  WorldPlayerPrefs::get().SetFloat("global.survivedTime", 1.1f);
  Hp().OnHit(100, {}, 1, DamageCause::Hunger);
  Play::Pass(0.3);
  EXPECT_EQ(shown("causeOfDeath"), "你饿死了");
  EXPECT_EQ(shown("survived"), "你坚持了1天2小时。");
  Press("loadLastSaveButton");
  PassUntil(Sun().nightStartTime);
  ASSERT_NE(MissionText(0), "");
  Hp().OnHit(100);
  Play::Pass(0.3);
  EXPECT_EQ(MissionText(0), "") << "the mission's banner belongs to the play screen";
  Press("leftButton");
  EXPECT_EQ(shown("causeOfDeath"), "你被怪物杀死了");
}

TEST_F(Nights, APlaneCrashIsNamedAsTheCauseOfDeath) {
  Play::Do("drive vehicles/DartPlane/DartPlane");
  Play::Pass(1);
  ASSERT_TRUE(VehicleController::Driven());
  VehicleController::Driven()->Owner().Get<Health>()->OnHit(1000);
  Play::Pass(0.3);
  if (Play::Do("screen") == "States.AdForRespawnState") Press("leftButton");
  const engine::Object* cause = engine::FindObject("causeOfDeath");
  ASSERT_TRUE(cause) << Play::Do("screen");
  EXPECT_EQ(cause->Get<engine::Text>()->text, "你在坠毁中死去了");
}

TEST_F(Nights, MonstersCanBeSpawnedOnlyInFrontOfThePlayer) {
  Play::Enter(Play::Worlds().AddNewUserWorld("Plain", "flat"));
  Play::Pass(3);
  Hp().invulnerability = true;
  Manager().spawnForwardOfPlayerFactor = 0.5f;  // up to 90 degrees to either side
  Manager().waveConfigs[0].packSize = Manager().waveConfigs[0].monsterConfigs[0].monsterCount = 8;
  Player::get()->SetDown(Player::get()->Feet(), 90);
  PassUntil(Sun().nightStartTime);
  ASSERT_TRUE(Manager().nightActivated());
  std::set<const Mob*> spawned;
  for (int i = 0; i < 300 && spawned.size() < 8; ++i) {
    Play::Pass(0.05);
    // Looks twenty times a second, so that a monster is measured close to where it came; insert()
    // reports it as new just once. Turned to 90 degrees the player looks along +x, and the margin
    // of 2 covers steps taken before the look.
    for (const Mob* mob : Gameplay::Enemies())
      if (spawned.insert(mob).second) {
        EXPECT_GT(mob->groundPosition().x - Player::get()->Feet().x, -2);
      }
  }
  EXPECT_EQ(spawned.size(), 8u);
}

TEST_F(Nights, ThePlayerIsSafeWhileAnotherScreenIsOpen) {
  Play::Pass(3);
  ASSERT_EQ(Play::Do("meet potter"), "");
  Play::Pass(1);
  Play::Do("hold E 0.1");
  Play::Pass(0.3);
  ASSERT_EQ(Play::Do("screen"), "States.AdventureQuestState");
  const float timeOfDay = Sun().currentTimeOfDay();
  const vec3 beside = Player::get()->Feet() + vec3(1, 0.5f, 0);
  Play::Do(engine::Join("creature Zombie ", beside.x, " ", beside.y, " ", beside.z));
  Play::Pass(6);
  // This is the hit of a shell that was fired before the screen opened.
  Combat::Strike(Player::get()->Owner(), 1, engine::Forward);
  EXPECT_EQ(Hp().hp(), Hp().maxHp);
  EXPECT_EQ(Sun().currentTimeOfDay(), timeOfDay) << "time stops during a conversation";
}

TEST_F(Nights, BerriesAppearOnFlatLandAndAHungryPlayerEatsFish) {
  constexpr int Berries = 201, Fish = 58;
  Play::Enter(Play::Worlds().AddNewUserWorld("Plain", "flat"));
  Play::Pass(30);
  EXPECT_GT(std::ranges::count(engine::FindAll<Dunmarl::CollectibleVoxel>(), Berries,
                               &Dunmarl::CollectibleVoxel::id),
            0);
  PlayerItems& items = PlayerData::get().playerItems;
  items.AddResource(Fish, 2);
  // At a level of 50 the player must eat one fish unasked, and rise above 75 by it. The second
  // fish has to remain, as he is no longer hungry enough.
  WorldPlayerPrefs::get().SetFloat("hunger", 50);
  Play::Pass(1);
  EXPECT_EQ(items.GetResourcesCount(Fish), 1);
  EXPECT_GT(Player::get()->Owner().Get<Hunger>()->feedLevel(), 75);
}

/// The player leaves the world in the middle of the night.
TEST_F(Nights, AnInterruptedNightStartsAgainAtDusk) {
  PassUntil(Sun().nightStartTime);
  PassUntil(Sun().dayStartTime);
  // Goes on well into the second night. The return must lead to the start of this night, with one
  // night finished, and not to the hour at which he left.
  PassUntil(0.1f);
  ASSERT_TRUE(Manager().nightActivated());
  ASSERT_TRUE(Play::Worlds().SaveWorldAndData());
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  Play::Enter(Play::Worlds().AddNewUserWorld("Elsewhere"));
  Play::Pass(2);
  EXPECT_FALSE(Manager().nightActivated()) << "each world has its own clock";
  EXPECT_EQ(Manager().nights(), 0);
  Play::Enter(home);
  Play::Pass(2);
  EXPECT_TRUE(Manager().nightActivated());
  EXPECT_EQ(Manager().nights(), 1);
  EXPECT_LT(Manager().PhaseProgress(), 0.05f);
}

TEST_F(Nights, MonstersDamageTheVehicleInsteadOfItsDriver) {
  ASSERT_EQ(Play::Do("drive vehicles/Tank/Tank"), "");
  const vec3 beside = Player::get()->Feet() + vec3(4, 1, 0);
  Play::Do(engine::Join("creature Zombie ", beside.x, " ", beside.y, " ", beside.z));
  Play::Pass(12);
  ASSERT_NE(Combat::PlayersVehicle(), nullptr);
  const auto& tank = *Combat::PlayersVehicle()->Get<Health>();
  EXPECT_LT(tank.hp(), tank.maxHp);
  EXPECT_EQ(Hp().hp(), Hp().maxHp);
}

TEST_F(Nights, MonstersHurtARiderButNotTheHorse) {
  const vec3 position = Player::get()->Feet() + engine::Up;
  Play::Do(engine::Join("creature Horse ", position.x + 1, " ", position.y, " ", position.z));
  Play::Pass(0.2);
  engine::Object& horse = *engine::FindObject("Horse");
  horse.Get<Pettable>()->ForceTamed();
  Play::Ride(horse);
  Play::Do(engine::Join("creature Zombie ", position.x + 3, " ", position.y, " ", position.z));
  // Stops at the first wound, while the rider is alive and still in the saddle, so that the checks
  // on mount and horse have a meaning.
  for (int i = 0; i < 12 && Hp().hp() == Hp().maxHp; ++i) Play::Pass(1);
  EXPECT_TRUE(Player::get()->Movement().IsMounted());
  EXPECT_LT(Hp().hp(), Hp().maxHp);
  EXPECT_EQ(horse.Get<Health>()->hp(), horse.Get<Health>()->maxHp);
}

TEST_F(Nights, ABerryBushDropsBerries) {
  Play::Do("go 0 80 0");
  Play::Put(5, 75, 0, 164);
  Play::Do("dig 5 75 0");
  const auto berries = engine::FindAll<Dunmarl::CollectibleVoxel>();
  ASSERT_FALSE(berries.empty());
  EXPECT_EQ(berries[0]->id, 201);
}

TEST_F(Nights, APlayerWhoStarvedIsRevivedWithFood) {
  auto& hunger = *Player::get()->Owner().Get<Hunger>();
  PassUntil(Sun().nightStartTime);
  // A loss of 1000 per second empties the store in 0.3 seconds. It is then set to 0, so that the
  // level read after the revival is what the revival gave.
  hunger.lossPerSecond = 1000;
  Play::Pass(0.3);
  hunger.lossPerSecond = 0;
  ASSERT_EQ(hunger.feedLevel(), 0);
  Hp().SetHp(0);
  Play::Pass(0.3);
  Press("rightButton");
  ASSERT_TRUE(States::IsPlaying());
  EXPECT_EQ(Hp().hp(), Hp().maxHp);
  EXPECT_GE(hunger.feedLevel(), Hunger::maxFeed / 2);
}

TEST_F(Nights, APlayerWhoGetsUpAmongMonstersHasTimeToRunAway) {
  PassUntil(Sun().nightStartTime);
  const vec3 feet = Player::get()->Feet();
  for (int i = 0; i < 6; ++i) {
    const vec3 beside = feet + engine::FromEuler({0, 60.0f * float(i), 0}) * vec3(0, 0.5f, 1.5f);
    Play::Do(engine::Join("creature Zombie ", beside.x, " ", beside.y, " ", beside.z));
  }
  for (int i = 0; i < 100 && States::IsPlaying(); ++i) Play::Pass(0.3);
  ASSERT_EQ(Play::Do("screen"), "States.AdForRespawnState");
  Press("rightButton");
  float seconds = 0;
  // Measures how long he stays unhurt after getting up: more than five seconds to run, but less
  // than thirty, since the respite must not last.
  for (; seconds < 30 && Hp().hp() == Hp().maxHp; seconds += 0.1f) Play::Pass(0.1);
  EXPECT_GT(seconds, 5);
  EXPECT_LT(seconds, 30) << "the monsters come again";
}

TEST_F(Nights, AnArrowPointsToAnEnemyBehindThePlayersOwnFigure) {
  // The vector is three times the way from the camera to the figure, so camera + behind lies on
  // the same line of sight, twice as far beyond the figure as the camera is before it.
  const vec3 camera = CameraHandle::Main()->Owner().Position(),
             figure = Player::get()->Owner().Position(), behind = 3.0f * (figure - camera);
  const vec3 aside = 3.0f * glm::normalize(glm::cross(engine::Up, behind));
  auto& zombie = *MobsManager::get()->Spawn(
      {.kind = MobsContainer::GetMobByName("Zombie"), .position = camera + behind});
  zombie.SetEnabled(false);
  auto arrows = [&](vec3 middle) {
    zombie.Owner().SetPosition(middle - engine::Up);
    Play::Pass(0.1);
    return std::ranges::count_if(engine::FindObject("indicator")->Children(),
                                 [](const auto* marker) { return marker->ActiveSelf(); });
  };
  EXPECT_EQ(arrows(camera + behind), 1);
  EXPECT_EQ(arrows(camera + behind + aside), 0) << "the player sees it";
}

TEST_F(Nights, AStarvingPlayerLosesHealth) {
  auto& hunger = *Player::get()->Owner().Get<Hunger>();
  // Three seconds at 50 per second take away 150, which empties the store; six more seconds of
  // starving bring the health to exactly 4.5.
  hunger.lossPerSecond = 50;
  Play::Pass(3);
  EXPECT_EQ(hunger.feedLevel(), 0);
  Play::Pass(6);
  EXPECT_EQ(Hp().hp(), 4.5f);
  hunger.lossPerSecond = 0;
  // Feed(3) lifts the level from 0 to 45, that is 15 for each unit. With food the loss of health
  // must stop, and none comes back within ten seconds.
  hunger.Feed(3);
  Play::Pass(10);
  EXPECT_EQ(Hp().hp(), 4.5f);
  EXPECT_GE(hunger.feedLevel(), 45) << "more, if an apple fell on him";
}
}  // namespace
