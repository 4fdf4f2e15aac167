// Tests of the edition with pirates: their ships, and the player's ship.
#include "combat/weapons/weapon.h"
#include "engine/canvas/text.h"
#include "interactive/pickups.h"
#include "mobs/pirates/ship_enemy.h"
#include "nights/pirateship_manager.h"
#include "options/global_settings.h"
#include "player/input/mouse_look_controller.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "sky/sun_controller.h"
#include "tests/worlds/play.h"
#include "vehicles/water/ship.h"

namespace {
using engine::vec3;

/// The player is in a frigate on the open sea, near the shore of the spawn point.
struct Pirates : Play::StoreTest {
  // The clock starts at 0.3 because a raid begins when it passes 0.5, so a test meets no pirates
  // except those it spawns or lets a raid bring.
  Pirates() {
    Play::Start("pirates");
    Play::Do("daytime 0.3");
    Play::Do("go 5 12 50");
    Play::Pass(3);
    Play::Do("drive vehicles/Frigate/Frigate");
    Play::Pass(1);
  }
  // Looks the hull up anew on each call, through the vehicle being driven. It can be called only
  // while the player is aboard, so tests that put him ashore or in the water read his own Health
  // instead.
  static Health& Hull() { return *VehicleController::Driven()->Owner().Get<Health>(); }
  // Creates the mob by a console command and gives it a moment to appear. The result is the first
  // pirate ship found in the scene, which is surely the new one only if there was no other before.
  static ShipEnemy* Spawn(const std::string& kind, vec3 position) {
    Play::Do(engine::Join("creature ", kind, " ", position.x, " ", position.y, " ", position.z));
    Play::Pass(0.1);
    return engine::FindFirst<ShipEnemy>();
  }
};

TEST_F(Pirates, PiratesCircleAroundTheirTarget) {
  const ShipEnemy* ship = Spawn("PirateSloop", {30, 11.5f, 62});
  ASSERT_TRUE(ship);
  float turned = 0;
  vec3 before = ship->groundPosition();
  for (int i = 0; i < 40; ++i) {
    Play::Pass(1);
    const vec3 now = ship->groundPosition();
    // The first eleven seconds are left for the approach. After that the ship must keep between
    // half its range and 1.2 times its range.
    if (i > 10) {
      const float distance = glm::distance(now, Player::get()->Feet());
      EXPECT_LT(distance, 1.2f * ship->shootRange);
      EXPECT_GT(distance, 0.5f * ship->shootRange);
    }
    // The exchange hands over the old position while it stores the new one, so this adds up the
    // path sailed, not the distance from the start.
    turned += glm::distance(std::exchange(before, now), now);
  }
  EXPECT_GT(turned, 60) << "a ship that lies still is too easy to hit";
  EXPECT_LT(Hull().hp(), Hull().maxHp);
  EXPECT_GT(Hull().hp(), Hull().maxHp / 3) << "one pirate ship doesn't sink the player so soon";
}

/// Steers the player's ship by the keys, as a beginner would: it turns its side to the nearest
/// pirate ship, aims at where that ship will be, and fires.
struct Captain {
  // Where each pirate ship was when Act last dealt with it. The difference from its present
  // position gives the speed for aiming ahead.
  std::map<const ShipEnemy*, vec3> lastPositions;
  float aground = 0;  // seconds that the ship still sails backwards after it ran aground
  vec3 home = VehicleController::Driven()->Owner().Position(), bay = home;
  float inBay = 0;  // seconds that the ship has stayed near `bay`

  // Measures from the player's feet and returns null when no pirate ship is left, which Act takes
  // as a sign just to let time pass.
  static const ShipEnemy* Nearest() {
    const ShipEnemy* nearest = nullptr;
    auto distance = [](const ShipEnemy& ship) {
      return glm::distance(ship.groundPosition(), Player::get()->Feet());
    };
    for (const auto* ship : engine::FindAll<ShipEnemy>())
      if (!nearest || distance(*ship) < distance(*nearest)) nearest = ship;
    return nearest;
  }
  // Turns the view by the difference between the wanted and the present angles. The remainder
  // keeps each turn within half a circle: from 10 to 350 degrees it gives -20, not 340. The pitch
  // is subtracted the other way round because Turn counts it with the opposite sign.
  static void LookAt(vec3 position) {
    auto* look = Player::get()->Owner().GetInChildren<GameUI::MouseLookController>();
    const Aim aim = Aim::OfPlayer();
    const vec3 target = engine::ToEuler(engine::LookRotation(position - aim.from)),
               now = engine::ToEuler(engine::LookRotation(aim.direction));
    look->Turn(
        {std::remainder(target.y - now.y, 360.0f), std::remainder(now.x - target.x, 360.0f)});
  }
  // Plays one step of 0.2 seconds: it estimates the movement of the nearest pirate ship, aims,
  // fires if close enough, and holds the steering keys. Time must pass on every path, also without
  // a target, or the loop that calls it would wait for a raid that stands still.
  void Act() {
    constexpr float Step = 0.2f, ShellSpeed = 45;
    const auto* own = VehicleController::Driven();
    const ShipEnemy* pirate = Nearest();
    if (!own || !pirate) return Play::Pass(Step);
    const vec3 position = own->Owner().Position();
    // Time adds up only while the ship stays within 15 units of `bay`. Once it is farther away,
    // the count restarts and the present position becomes the new `bay`. About 300 steps in one
    // place therefore bring it back to `home`.
    inBay = glm::distance(position, bay) < 15 ? inBay + Step : 0;
    if (inBay == 0) bay = position;
    if (inBay > 60) own->Owner().SetPosition(home);  // a player would find the way out of a bay
    const vec3 at = pirate->groundPosition(), offset = at - position;
    // A ship seen for the first time counts as lying still, so the first shot at it is aimed
    // without a lead.
    const vec3 before = lastPositions.contains(pirate) ? lastPositions[pirate] : at;
    lastPositions[pirate] = at;
    const float distance = glm::length(offset);
    // The lead is the target's speed times the flight time of a ball. A ship that moved 1 unit in
    // the last step does 5 units a second; at a distance of 27 the ball flies 0.6 seconds, so the
    // aim is 3 units ahead. The added height lifts the aim from the ground position to the hull.
    LookAt(at + (at - before) / Step * (distance / ShellSpeed) + engine::Up * 0.8f);
    // Both are cosines: `forward` is 1 when the pirate is straight ahead, and `right` is 1 when it
    // is exactly to starboard.
    const float forward = glm::dot(engine::Normalized(offset), own->Owner().Forward()),
                right = glm::dot(engine::Normalized(offset), own->Owner().Right());
    constexpr float Slow = 1, Backwards = 2.5f;
    aground -= Step;
    // The counter falls in every step. Above 0 the ship backs off, for about 2.5 seconds. Then it
    // must fall to -2.5 before low speed counts as aground again, which gives the ship time to
    // pick up speed forwards.
    if (aground < -Backwards && glm::length(own->body().Velocity()) < Slow) aground = Backwards;
    std::string keys = aground > 0 ? "S" : "W";
    if (distance < 30) Play::Do("hold MouseLeft 0.05");
    // Far away the ship turns its bow to the pirate. Nearer than 26 it turns away from it until
    // the pirate is abeam, give or take 24 degrees. With the pirate ahead to the right, both signs
    // are equal and A swings the bow left; behind to the right, D does it.
    if (distance > 26)
      keys += right > 0.2f ? "+D" : right < -0.2f ? "+A" : "";
    else if (std::abs(forward) > 0.4f)
      keys += (forward > 0) == (right > 0) ? "+A" : "+D";
    Play::Do(engine::Join("hold ", keys, " ", Step));
  }
};

TEST_F(Pirates, ThreeRaidsCanBeBeaten) {
  constexpr float MaxSeconds = 400;  // seconds
  auto& raids = Play::Manager::Get<Gameplay::SurvivalManager>();
  auto& sun = *engine::FindFirst<SunController>();
  Hull().invulnerability = true;  // the test shouldn't depend on how well the captain sails
  Captain captain;
  // The number of ships that each of the three raids must bring.
  for (const int ships : {2, 3, 3}) {
    sun.SetCurrentTimeOfDay(0.4999f);
    Play::Pass(1);
    ASSERT_TRUE(raids.nightActivated());
    // With the clock stopped, the raid can't run out by itself. It ends only if the captain beats
    // the ships.
    sun.timeMultiplier = 0;
    // Ships may arrive and sink at different times, so each step adds those not seen yet. A Ref to
    // a destroyed ship becomes empty and so matches no living one.
    std::vector<engine::Ref<const ShipEnemy>> spawned;
    for (float passed = 0; passed < MaxSeconds && raids.nightActivated(); passed += 0.2f) {
      captain.Act();
      for (const auto* ship : engine::FindAll<ShipEnemy>())
        if (std::ranges::find(spawned, ship, &engine::Ref<const ShipEnemy>::Get) == spawned.end())
          spawned.emplace_back(*ship);
    }
    EXPECT_EQ(std::ssize(spawned), ships);
    EXPECT_FALSE(raids.nightActivated()) << "when all are beaten, there is peace";
    EXPECT_FALSE(engine::FindFirst<ShipEnemy>());
    sun.timeMultiplier = 1;
    Play::Pass(3);
    EXPECT_FALSE(raids.nightActivated()) << "until the next day";
    // Takes the clock to the end of this day. Otherwise the next round would only set it back a
    // little, within a day that has already had its raid.
    sun.SetCurrentTimeOfDay(0.9f);
    Play::Pass(0.2);
  }
  EXPECT_EQ(raids.nights(), 3);
}

/// The cannons also hit when the player aims at the water in front of the pirate ship.
TEST_F(Pirates, CannonsHitAPirateShipAtThirtyUnits) {
  const ShipEnemy* ship = Spawn("PirateGalleon", {5, 11.5f, 20});
  ASSERT_TRUE(ship);
  // Without its navigator the galleon stays where it is, 30 units from the player's ship along z.
  ship->Owner().Get<ShipMobNavigator>()->SetEnabled(false);
  const auto& own = VehicleController::Driven()->Owner();
  Health& hull = *ship->Owner().Get<Health>();
  for (const float above : {1.0f, -2.5f}) {
    hull.SetHp(hull.maxHp);
    // The waves and the ship's own motion would spoil the aim, so position, angles and view are
    // set again during three seconds. At 90 degrees the ship lies across the line to the galleon
    // and its side faces it.
    for (int i = 0; i < 15; ++i) {
      VehicleController::Driven()->Owner().SetAngles({0, 90, 0});
      VehicleController::Driven()->Owner().SetPosition({5, 11.6f, 50});
      Captain::LookAt(ship->groundPosition() + engine::Up * above);
      Play::Pass(0.2);
    }
    EXPECT_NEAR(glm::distance(own.Position(), ship->groundPosition()), 30, 2);
    Play::Do("hold MouseLeft 0.1");
    Play::Pass(1.5);
    // Each ball takes 1.5 hit points, so one miss would leave the loss at 3 and fail. The hull is
    // refilled before each aim, which keeps the two results apart.
    EXPECT_NEAR(hull.maxHp - hull.hp(), 4.5f, 0.1f) << "three balls, " << above;
  }
}

TEST_F(Pirates, PiratesShootAtAPlayerOnLand) {
  VehicleController::Driven()->StopUsing();
  const vec3 beach{-21, 14, 78};
  Player::get()->SetDown(beach);
  GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  Play::Pass(1);
  ASSERT_TRUE(Spawn("PirateSloop", {10, 11.5f, 60}));
  const Health& own = *Player::get()->Owner().Get<Health>();
  // Stops at the first damage, so a good shot ends the test early and 60 seconds is only the
  // limit.
  for (int i = 0; i < 60 && own.hp() == own.maxHp; ++i) Play::Pass(1);
  EXPECT_LT(own.hp(), own.maxHp);
}

TEST_F(Pirates, PiratesShootAtASwimmingPlayer) {
  VehicleController* ship = VehicleController::Driven();
  ship->StopUsing();
  // The empty ship is removed, so the swimmer is all that is left to shoot at.
  engine::Destroy(&ship->Owner());
  GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  Player::get()->SetDown({5, 11, 55});
  Play::Pass(9);  // until the player has sunk to the depth at which he floats
  ASSERT_TRUE(Spawn("PirateSloop", {24, 11.5f, 55}));
  const Health& own = *Player::get()->Owner().Get<Health>();
  for (int i = 0; i < 240 && own.hp() == own.maxHp; ++i) Play::Pass(1);
  EXPECT_LT(own.hp(), own.maxHp);
}

TEST_F(Pirates, PiratesFollowAFleeingShip) {
  const ShipEnemy* ship = nullptr;
  // Rocks may stop a pirate ship, so it gets three tries.
  for (int tries = 0; tries < 3 && !ship; ++tries) {
    VehicleController::Driven()->Owner().SetPosition({25, 11.6f, 35});
    Play::Pass(2);
    ASSERT_TRUE(Spawn("PirateGalleon", {28, 11.5f, 44}));
    for (int i = 0; i < 35; ++i) {  // the player's ship is faster, and stays over water
      // Moves 2.8 units in 0.3 seconds, which is over 9 units a second, and ends near x = -70.
      VehicleController::Driven()->Owner().SetPosition({25 - 2.8f * float(i), 11.6f, 35});
      Play::Pass(0.3);
    }
    // This is null if the pursuer was left so far behind that it was unloaded, and then the next
    // try starts from the same place.
    ship = engine::FindFirst<ShipEnemy>();
  }
  ASSERT_TRUE(ship) << "it was unloaded with its chunk";
  EXPECT_LT(glm::distance(ship->groundPosition(), Player::get()->Feet()), 52);
}

TEST_F(Pirates, PiratesHitAMovingShipLessOften) {
  // Returns the hit points lost in 40 seconds. The hull is refilled first, so both runs start
  // equal.
  auto lost = [](bool moves) {
    Hull().SetHp(Hull().maxHp);
    auto& own = VehicleController::Driven()->Owner();
    const float before = Hull().hp();
    for (int i = 0; i < 400; ++i) {  // in circles at full speed, if `moves` is true
      // Each step turns 0.08 radians on a circle of radius 10, which makes 8 units a second. At
      // angle 0 the ship is held at z = 50.
      const float angle = moves ? 0.8f * 0.1f * float(i) : 0;
      own.SetPosition(vec3(0, 11.6f, 40) + 10.0f * vec3(std::sin(angle), 0, std::cos(angle)));
      Play::Pass(0.1);
    }
    return before - Hull().hp();
  };
  ASSERT_TRUE(Spawn("PirateSloop", {20, 11.5f, 55}));
  const float still = lost(false), moving = lost(true);
  EXPECT_GT(still, 6);
  EXPECT_LT(moving, still / 2);
}

TEST_F(Pirates, APirateShipTurnsItsSideToThePlayer) {
  using namespace Common::BehaviourTrees;
  ShipEnemy& ship = *Spawn("PirateSloop", Player::get()->Feet() + vec3(0, 0, 18));
  // The ship's own behaviour tree would steer it against the node that the test updates by hand.
  ship.DisableBehaviourTree(100);
  // The ship starts with its bow or stern to the player, who is 18 units away along z, so its side
  // has to turn by about a quarter circle.
  ship.Owner().SetAngles({0, 180, 0});
  AimAtTargetNode aim(ship, 5);
  aim.Update();
  EXPECT_EQ(aim.status, Status::RUNNING);
  for (int i = 0; i < 60 && aim.status == Status::RUNNING; ++i) {
    Play::Pass(0.1);
    aim.Update();
  }
  EXPECT_EQ(aim.status, Status::SUCCESS);
  // The absolute value accepts either side. Above 0.9 the side points at the player to within
  // about 26 degrees.
  EXPECT_GT(std::abs(ship.Owner().Right().z), 0.9f);
}

/// The player's ship collects the cargo by sailing over it.
TEST_F(Pirates, ASunkPirateShipLeavesItsCargo) {
  constexpr int Wood = 8;
  const PlayerItems& bag = PlayerData::get().playerItems;
  const int before = bag.GetResourcesCount(Wood);
  ShipEnemy* ship = Spawn("PirateSloop", {11, 11.5f, 50});
  ASSERT_TRUE(ship);
  // A low value leaves room for the repair to show.
  Hull().SetHp(10);
  ship->Owner().Get<Health>()->SetHp(0);
  Play::Pass(3);
  EXPECT_GT(Hull().hp(), 10) << "sinking a ship repairs the player's ship";
  EXPECT_FALSE(engine::FindFirst<ShipEnemy>());
  // Passes over x = 8, 10, 12 and 14, across the spot at x = 11 where the sloop sank.
  for (int i = 0; i < 4; ++i) {
    VehicleController::Driven()->Owner().SetPosition({8 + 2.0f * float(i), 11.6f, 50});
    Play::Pass(1);
  }
  EXPECT_EQ(bag.GetResourcesCount(Wood), before + 2);
}

TEST_F(Pirates, WhenTheRaidEndsPiratesSailHomeAndABadlyDamagedShipSinks) {
  auto& raids = Play::Manager::Get<Gameplay::SurvivalManager>();
  auto& sun = *engine::FindFirst<SunController>();
  sun.SetCurrentTimeOfDay(0.5001f);
  Play::Pass(0.5);
  ASSERT_TRUE(raids.nightActivated());
  // Removes the ships that the raid itself brought, so that the two spawned below are the only
  // ones.
  raids.DestroyEnemyMobs();
  Play::Pass(0.1);
  engine::Ref<ShipEnemy> damaged = Spawn("PirateSloop", {20, 11.5f, 50});
  Health& hull = *damaged->Owner().Get<Health>();
  hull.SetHp(hull.maxHp / 3);
  Spawn("PirateGalleon", {5, 11.5f, 30});
  const auto ships = engine::FindAll<ShipEnemy>();
  // The order of the search isn't relied on: whichever of the two isn't the damaged ship is the
  // whole one.
  const engine::Ref<ShipEnemy> whole = ships[ships[0] == damaged.Get() ? 1 : 0];

  // Past 0.92 the raid is over by the clock, though both ships are still afloat.
  sun.SetCurrentTimeOfDay(0.9201f);
  Play::Pass(1);
  ASSERT_FALSE(raids.nightActivated());
  EXPECT_FALSE(damaged);
  EXPECT_GE(engine::FindFirst<Pickups>()->Count(), 3u) << "its cargo floats on the water";
  ASSERT_TRUE(whole) << "it doesn't vanish before the player's eyes";
  const float own = Hull().hp(),
              distance = glm::distance(whole->groundPosition(), Player::get()->Feet());
  Play::Pass(8);
  ASSERT_TRUE(whole);
  EXPECT_GT(glm::distance(whole->groundPosition(), Player::get()->Feet()), distance + 3);
  Play::Pass(30);
  EXPECT_FALSE(whole);
  EXPECT_EQ(Hull().hp(), own) << "they have stopped shooting";
}

/// A ship near the player finds its way to the open sea, and one at the end of a bay disappears.
TEST_F(Pirates, NoPirateShipStaysAfterTheRaid) {
  const struct {
    const char* place;
    vec3 player, ship;
    bool hasWayOut;
  } cases[] = {{"beside the player", {5, 12, 50}, {10, 11.5f, 50}, true},
               {"in a bay", {20, 12, 50}, {31, 11.5f, 76}, false}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.place);
    VehicleController::Driven()->Owner().SetPosition(test.player);
    Play::Pass(2);
    const engine::Ref<ShipEnemy> ship = Spawn("PirateSloop", test.ship);
    ASSERT_TRUE(ship);
    ship->SailHome();
    float way = 0;
    // The way is measured before time passes, while the ship surely exists. When it has gone,
    // `way` keeps the last distance from its starting point.
    for (int seconds = 0; seconds < 30 && ship; ++seconds) {
      way = glm::distance(ship->groundPosition(), test.ship);
      Play::Pass(1);
    }
    EXPECT_EQ(way > 10, test.hasWayOut);
    EXPECT_FALSE(ship);
  }
}

struct Harbour : Play::StoreTest {
  Harbour() { Play::Start("pirates"); }
  // The craftable id under which the inventory counts the player's ship.
  static constexpr int Frigate = 800;
  static int Count() { return PlayerData::get().playerItems.GetCraftableCount(Frigate); }
  static std::vector<Ship*> Ships() { return engine::FindAll<Ship>(); }
};

TEST_F(Harbour, ThePlayerHasOneShipWhichKeepsItsHitPoints) {
  Play::Pass(4);
  ASSERT_EQ(Ships().size(), 1u);
  EXPECT_EQ(Count(), 1);
  Ships()[0]->Owner().Get<Health>()->SetHp(11);
  ASSERT_TRUE(Play::Worlds().SaveWorldAndData());
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  Play::Enter(Play::Worlds().AddNewUserWorld("Elsewhere"));
  Play::Enter(home);
  Play::Pass(5);
  ASSERT_EQ(Ships().size(), 1u);
  EXPECT_EQ(Count(), 1);
  EXPECT_EQ(Ships()[0]->Owner().Get<Health>()->hp(), 11);

  // Takes the player aboard, so that the wreck also ends his game.
  Ships()[0]->VehicleActivate();
  Play::Pass(0.5);
  Ships()[0]->Owner().Get<Health>()->SetHp(0);
  Ships()[0]->Wreck();
  Play::Pass(3);
  EXPECT_TRUE(Ships().empty()) << "it sank, and no other one comes by itself";
  EXPECT_EQ(Count(), 0);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_EQ(Play::Do("screen"), "States.GameOverState") << "the player was aboard";
  // The text says that the player sank together with his ship.
  EXPECT_EQ(engine::FindObject("causeOfDeath")->Get<engine::Text>()->text, "你和你的船一起沉没了");
}

TEST_F(Harbour, ALostShipIsRestoredWhenTheRaidIsRetried) {
  Play::Pass(4);
  ASSERT_EQ(Ships().size(), 1u);
  // This damage is done before the raid starts, so a retry must bring back 17 hit points, not a
  // full hull.
  Ships()[0]->Owner().Get<Health>()->SetHp(17);
  engine::FindFirst<SunController>()->SetCurrentTimeOfDay(0.4999f);
  Play::Pass(1);
  // The player leaves first, because a wreck with him aboard would end the game.
  Ships()[0]->StopUsing();
  Ships()[0]->Wreck();
  Play::Pass(1);
  EXPECT_NE(Play::Do("screen"), "States.GameOverState") << "the player wasn't aboard";
  EXPECT_EQ(Count(), 0);
  Play::Manager::Get<Gameplay::SurvivalManager>().RestartNight();
  Play::Pass(3);
  ASSERT_EQ(Ships().size(), 1u);
  EXPECT_EQ(Count(), 1);
  EXPECT_EQ(Ships()[0]->Owner().Get<Health>()->hp(), 17);

  Ships()[0]->VehicleActivate();
  Ships()[0]->Wreck();
  Play::Pass(0.3);
  ASSERT_EQ(Play::Do("press rightButton"), "") << "\"Get up here\"";
  Play::Pass(2);
  ASSERT_EQ(Ships().size(), 1u);
  EXPECT_TRUE(Ships()[0]->isInUse()) << "a player in the sea is taken aboard";
  EXPECT_EQ(Count(), 1);

  Ships()[0]->Wreck();
  Play::Pass(0.3);
  ASSERT_EQ(Play::Do("screen"), "States.GameOverState");
  Play::Manager::Get<Gameplay::SurvivalManager>().RestartAtDayOne();
  // Puts the player at sea before the game over screen is closed, so that the ship has to come and
  // take him aboard.
  Play::Do("go 5 12 50");
  Play::Manager::Get<Play::StateMachineManager>().PopState();
  Play::Pass(3);
  ASSERT_EQ(Ships().size(), 1u);
  EXPECT_TRUE(Ships()[0]->isInUse()) << "so is one who gave up";
}
}  // namespace
