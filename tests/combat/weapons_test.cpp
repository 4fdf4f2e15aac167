// Weapons in the running game, used with mouse and keys.
#include "combat/projectile.h"
#include "combat/turret.h"
#include "combat/weapons/armed_player.h"
#include "combat/weapons/bow.h"
#include "combat/weapons/grenade.h"
#include "combat/weapons/inventory.h"
#include "combat/weapons/tank_machine_gun.h"
#include "combat/weapons/weapon_handler.h"
#include "engine/animation/animator.h"
#include "engine/bodies/body.h"
#include "engine/canvas/image.h"
#include "engine/graphics/particles.h"
#include "engine/input/devices.h"
#include "framework/audio/clips_manager.h"
#include "framework/audio/sounds_manager.h"
#include "options/global_settings.h"
#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "ports/quests.h"
#include "ports/survival.h"
#include "tests/worlds/play.h"

namespace {
using engine::vec2, engine::vec3;

TEST(AimAssist, FindsTheOutlineAroundPointsAndItsDistanceFromAPoint) {
  // Keeps the corners of the convex hull, counterclockwise from the origin. Points inside, such as
  // {2, 1} and {3, 3}, and points on an edge, {2, 0} and {0, 2}, are dropped.
  const auto outline =
      Crosshair::Outline({{0, 0}, {4, 0}, {2, 1}, {4, 4}, {0, 4}, {2, 0}, {3, 3}, {0, 2}});
  EXPECT_EQ(outline, (std::vector<vec2>{{0, 0}, {4, 0}, {4, 4}, {0, 4}}));
  // A point inside has distance 0. {6, 2} lies 2 beside the right edge, and {7, 8} is nearest to
  // the corner {4, 4}: 3 across and 4 up make 5.
  EXPECT_EQ(Crosshair::DistanceTo(outline, {1, 3}), 0);
  EXPECT_FLOAT_EQ(Crosshair::DistanceTo(outline, {6, 2}), 2);
  EXPECT_FLOAT_EQ(Crosshair::DistanceTo(outline, {7, 8}), 5);
}

TEST(VoxelExplosion, DamageFallsWithDistance) {
  VoxelExplosion explosion;
  // The expected values fit 1 + 3 * (1 - (d / 5)²). At 2.5 that is 1 + 3 * 0.75 = 3.25, where a
  // straight fall would give 2.5. From 5 onwards the base damage remains.
  explosion.baseDamage = 1;
  EXPECT_FLOAT_EQ(explosion.Damage(0), 4);
  EXPECT_FLOAT_EQ(explosion.Damage(2.5f), 3.25f);
  EXPECT_FLOAT_EQ(explosion.Damage(5), 1);
  EXPECT_FLOAT_EQ(explosion.Damage(50), 1) << "the damage is never negative";
}

/// An enemy that stands still.
class Dummy : public engine::Component, public IFighting {
 public:
  // Tests change these flags to turn the dummy into a friend or an armoured enemy.
  bool isEnemy = true, isArmoured = false;
  DESCRIBE(Dummy, engine::Component)
  bool IsEnemy() const override { return isEnemy; }
  bool IsArmoured() const override { return isArmoured; }
};
REGISTER_COMPONENT(Dummy)

/// Puts the player on a stone floor high above the terrain, looking along z.
struct Weapons : Play::StoreTest {
  static constexpr int Floor = 60;
  Weapons() {
    Play::Start("monster-nights");
    // The player is lifted above the place of the floor first and set down on it once the blocks
    // lie there.
    engine::FindTagged("Player")->SetPosition({0, Floor + 3, 0});
    // The floor reaches from -3 to 3 in x and from -2 to 14 in z, so targets have to be placed
    // within that.
    for (int x = -3; x <= 3; ++x)
      for (int z = -2; z <= 14; ++z) Play::Put(x, Floor, z, 5);
    player = Player::get();
    player->SetDown({0, Floor + 0.5f, 0}, 0);
    // Clears the camera's own tilt, so that the view runs level along z and the tests can work out
    // what lies in the line of fire.
    player->Owner().Find("Main Camera")->SetLocalAngles({});
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Play::Pass(1);
    armed = ArmedPlayer::get();
  }
  // Builds a target with 5 hit points whose origin is at its feet: box and figure are 1.8 high and
  // centred at 0.9. The body is kinematic, so it neither falls nor is pushed away, and a target
  // may hang in the air.
  static Health& PutMob(vec3 feet) {
    engine::Object& dummy = engine::CreateObject("dummy");
    dummy.SetPosition(feet);
    dummy.Add<engine::Body>().kinematic = true;
    auto& box = dummy.Add<engine::BoxCollider>();
    box.center = {0, 0.9f, 0};
    box.size = {0.8f, 1.8f, 0.8f};
    engine::Object& figure = engine::CreateObject("figure", &dummy);
    figure.SetLocalPosition({0, 0.9f, 0});
    figure.SetLocalScale({0.8f, 1.8f, 0.8f});
    figure.Add<engine::Model>().mesh = engine::Load<engine::Mesh>("models/cube");
    dummy.Add<CrosshairTarget>();
    dummy.Add<Dummy>();
    auto& health = dummy.Add<Health>();
    health.maxHp = 5;
    health.SetHp(5);
    return health;
  }
  // A point on top of the floor, whose surface lies half a block above Floor, at 60.5.
  static vec3 At(float x, float z) { return {x, Floor + 0.5f, z}; }
  // The default of 0.05 seconds is a single click. Longer times let a gun fire on or draw the bow.
  // The weapon gets a moment in hand before the button goes down.
  void Shoot(int weapon, double seconds = 0.05) {
    armed->EquipWeaponWithId(weapon);
    Play::Pass(0.1);
    Play::Do(engine::Join("hold MouseLeft ", seconds));
    Play::Pass(0.05);
  }

  /// Turns the player's view towards the point, but `error` degrees beside it, as a player aims.
  void LookAt(vec3 point, float error) {
    // Yaw is measured from the z axis by atan2(x, z), pitch by asin(y), which needs vectors of
    // length 1. The differences are the turn still to make, in radians, so they are converted to
    // degrees before the error is added to the yaw.
    const vec3 target = engine::Normalized(point - player->Eyes().Position()),
               view = player->Eyes().Forward();
    const vec2 turn(std::atan2(target.x, target.z) - std::atan2(view.x, view.z),
                    std::asin(target.y) - std::asin(view.y));
    player->Owner().GetInChildren<GameUI::MouseLookController>()->Turn(glm::degrees(turn) +
                                                                       vec2(error, 0));
  }

  engine::Ref<Player> player;
  ArmedPlayer* armed = nullptr;
  static constexpr int Pistol = 1, Bow = 2, Shotgun = 4, SniperRifle = 5, Thrower = 6;
};

TEST_F(Weapons, TheFingerThatHoldsTheScopeButtonTurnsTheView) {
  namespace Devices = engine::Devices;
  Devices::Touch(1, {640, 500});
  Play::Pass(0.1);
  Devices::Lift(1);
  armed->EquipWeaponWithId(SniperRifle);
  Play::Pass(0.5);
  const vec2 scope = engine::FindObject("scopeButton")->Get<engine::Area>()->OnScreen().Center();
  const float before = player->Owner().Angles().y;
  // The finger goes down on the button and then slides 100 pixels to the left in five steps
  // without being lifted, so one touch has to both hold the scope and turn the view.
  Devices::Touch(1, scope);
  Play::Pass(0.2);
  for (int i = 1; i <= 5; ++i) {
    Devices::Touch(1, scope - vec2(20 * i, 0));
    Play::Pass(0.05);
  }
  // The remainder brings the difference into the range from -180 to 180, so a turn from 0 to 355
  // degrees counts as -5 and not as 355.
  EXPECT_LT(std::remainder(player->Owner().Angles().y - before, 360.0f), -1);
  EXPECT_TRUE(engine::FindObject("scopeFrame")) << "and the rifle still aims";
}

TEST_F(Weapons, AimAssistHelpsNearMissesButNotThroughWalls) {
  // The target is 0.8 wide, so its near side is 0.3 beside the line of view at x = 0. A straight
  // shot would miss, and the hit point lost below is owed to aim assist.
  Health& enemy = PutMob(At(0.7f, 8));
  const vec3 view = player->Eyes().Forward();
  Shoot(Pistol);
  EXPECT_EQ(enemy.hp(), 4);
  EXPECT_EQ(player->Eyes().Forward(), view) << "aim assist doesn't turn the view";
  // A wall at z = 5 now hides the target, which stands at z = 8. A whole second of firing must not
  // cost it another hit point.
  for (int x = -2; x <= 3; ++x)
    for (int y = 1; y <= 4; ++y) Play::Put(x, Floor + y, 5, 5);
  Play::Pass(0.5);
  Shoot(Pistol, 1);
  EXPECT_EQ(enemy.hp(), 4);
}

TEST_F(Weapons, TheAimCircleIsRedWhileAShotWouldHit) {
  auto ring = [] {
    Play::Pass(0.3);
    const auto color = States::GameplayStateConnector::Current()
                           ->Owner()
                           .Find("aimCircle")
                           ->Get<engine::Image>()
                           ->color;
    // Green tells red from the rest, then blue tells orange from white.
    return color.g < 0.5f ? "red" : color.b < 0.5f ? "orange" : "white";
  };
  armed->EquipWeaponWithId(Shotgun);
  EXPECT_STREQ(ring(), "white");
  // At 13.5 the target is in the line of fire but out of the shotgun's reach; at 5 it can be hit.
  Health& enemy = PutMob(At(0.5f, 13.5f));
  EXPECT_STREQ(ring(), "orange") << "too far away";
  enemy.Owner().SetPosition(At(0.5f, 5));
  EXPECT_STREQ(ring(), "red");
}

TEST_F(Weapons, AKilledEnemyCountsOnceForTheQuests) {
  // The object isn't handed to anyone: it hears the reports by existing, so it must be created
  // before the shot. Adding the comparison counts 1 for a kill and 0 for other types.
  struct : Quests {
    int killed = 0;
    void IncreaseQuestOfType(QuestType type, int) override { killed += type == QuestType::KillX; }
  } quests;
  Health& enemy = PutMob(At(0, 4));
  enemy.SetHp(1);
  // Firing goes on for 1.5 seconds although one hit is enough, so a kill that was reported again
  // by later shots would show.
  Shoot(Pistol, 1.5);
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_EQ(quests.killed, 1);
}

TEST_F(Weapons, ShotgunDamageFallsWithDistance) {
  // The targets stand side by side as seen by the player, so that none hides another: they cover x
  // from -0.9 to -0.1, from 0.2 to 1 and, far behind in the gap, from -0.4 to 0.4.
  Health &near = PutMob(At(-0.5f, 3)), &far = PutMob(At(0.6f, 9.5f)),
         &beyond = PutMob(At(0, 13.5f));
  Shoot(Shotgun);
  EXPECT_LT(near.hp(), far.hp());
  EXPECT_LT(far.hp(), 5);
  EXPECT_EQ(beyond.hp(), 5);
}

TEST_F(Weapons, TheWorldStoresThePlayersArmorHitPointsAndArrows) {
  auto& quiver = *player->Owner().Get<Inventory>();
  Health& enemy = PutMob(At(0.4f, 7) + engine::Up);
  const int arrows = quiver.GetQuantity(599);
  // The bow has to be held to be drawn and shoots when the button is released; the second after it
  // is for the flight.
  Shoot(Bow, 0.8);
  Play::Pass(1);
  EXPECT_EQ(enemy.hp(), 2) << "the bow's damage and the arrow's";
  EXPECT_EQ(quiver.GetQuantity(599), arrows - 1);
  EXPECT_EQ(engine::FindObject("arrow"), nullptr);

  // The order matters. The first hit comes before there is armor and leaves 3 hit points; the
  // second is taken by the armor, which falls from 3 to 2. These numbers must be back after the
  // return to this world.
  player->Owner().Get<Health>()->OnHit(2);
  player->Owner().Add<Armor>().Init(3);
  player->Owner().Get<Health>()->OnHit(1);
  Play::Pass(0.1);
  ASSERT_TRUE(Play::Worlds().SaveWorldAndData());
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
  // A new world begins with full hit points, no armor and the usual number of arrows, so nothing
  // may be carried over from the first.
  Play::Enter(Play::Worlds().AddNewUserWorld("Elsewhere"));
  Play::Pass(1);
  EXPECT_EQ(Player::get()->Owner().Get<Health>()->hp(), 5);
  EXPECT_EQ(Player::get()->Owner().Get<Armor>(), nullptr);
  EXPECT_EQ(Player::get()->Owner().Get<Inventory>()->GetQuantity(599), arrows);
  Play::Enter(home);
  Play::Pass(1);
  EXPECT_EQ(Player::get()->Owner().Get<Health>()->hp(), 3);
  ASSERT_NE(Player::get()->Owner().Get<Armor>(), nullptr);
  EXPECT_EQ(Player::get()->Owner().Get<Armor>()->value, 2);
  EXPECT_EQ(Player::get()->Owner().Get<Inventory>()->GetQuantity(599), arrows - 1);
}

/// The player stands still and aims a little beside the monster.
TEST_F(Weapons, EveryWeaponKillsEveryMonster) {
  struct : Quests {
    int killed = 0;
    void IncreaseQuestOfType(QuestType type, int) override { killed += type == QuestType::KillX; }
  } quests;
  // The monsters fight back during the long test, and a dead player couldn't finish it.
  player->Owner().Get<Health>()->invulnerability = true;
  // At one throw a turn and at most 14 turns for each of the four kinds, a passing run needs 56
  // grenades.
  Play::Do("have Grenade 60");
  Play::Do("hold V 0.1");  // first-person view
  for (const char* kind : {"Zombie", "Spider", "Ghost", "Digger"})
    for (int weapon = Pistol; weapon <= Thrower; ++weapon) {
      SCOPED_TRACE(engine::Join("weapon ", weapon, " on a ", kind));
      quests.killed = 0;
      armed->EquipWeaponWithId(weapon);
      Play::Do(engine::Join("creature ", kind, " 0.6 ", Floor + 1, " 8"));
      Play::Pass(0.1);
      // The reference becomes null when the monster is destroyed, which the loop and the checks
      // below rely on. A plain pointer would dangle.
      engine::Ref<engine::Object> monster = engine::FindObject(kind);
      ASSERT_NE(monster, nullptr);
      int seconds = 0;
      // A turn lasts 0.7 + 0.3 seconds, so the counter is also the time in seconds. The loop gives
      // up at 30, but a kill must take less than 15.
      for (; seconds < 30 && monster && !monster->Get<Health>()->IsDead(); ++seconds) {
        player->SetDown(At(0, 0));  // undoes the knockback of the last hit
        // Aims 1.5 degrees to one side and then to the other, which is about 0.2 blocks at a
        // distance of 8.
        LookAt(monster->Get<engine::Collider>()->WorldBounds().center, seconds % 2 ? 1.5f : -1.5f);
        Play::Do("hold MouseLeft 0.7");
        Play::Pass(0.3);
      }
      EXPECT_LT(seconds, 15);
      Play::Pass(4);
      EXPECT_EQ(monster, nullptr) << "a dead monster vanishes";
      EXPECT_EQ(quests.killed, 1);
      // After a failure the monster may still be there, and FindObject could return it in the next
      // round.
      if (monster) engine::DestroyNow(monster);
    }
}

TEST_F(Weapons, SwitchingWeaponsDoesNotReloadThem) {
  Shoot(Pistol, 1);
  const int bullets = armed->weapon()->ammo().left;
  EXPECT_LT(bullets, 8);
  Play::Do("have Bow 1");
  // Turns the wheel and returns the id of the weapon then in hand. Down goes to the next weapon,
  // up to the one before.
  auto turnWheel = [&](float notches) {
    engine::Devices::TurnWheel({0, notches});
    Play::Pass(0.1);
    return armed->weapon()->id;
  };
  EXPECT_EQ(turnWheel(-1), Bow);
  EXPECT_EQ(turnWheel(1), Pistol);
  // The count is the same after a change to the bow and back, so bullets that were shot aren't
  // refilled by switching.
  EXPECT_EQ(armed->weapon()->ammo().left, bullets);
}

TEST_F(Weapons, TheBowIsLoweredWhileAMenuIsOpen) {
  auto& quiver = *player->Owner().Get<Inventory>();
  const int arrows = quiver.GetQuantity(599);
  armed->EquipWeaponWithId(Bow);
  States::OpenMenu();
  Play::Pass(0.5);
  // Presses the weapon directly instead of using the mouse, so that the bow itself must refuse to
  // draw, whatever the menu does with clicks.
  armed->weapon()->OnPress();
  Play::Pass(0.5);
  States::ReturnToPlay();
  Play::Pass(0.5);
  EXPECT_EQ(quiver.GetQuantity(599), arrows);
  EXPECT_EQ(engine::FindObject("arrow"), nullptr);
}

TEST_F(Weapons, ExplosionsHurtEnemiesAndDestroyBlocksButWallsGiveCover) {
  Health &enemy = PutMob(At(0, 6)), &covered = PutMob(At(2.5f, 6));
  // The wall at x = 1 stands between the explosion at x = -1 and the covered enemy at 2.5. The
  // other enemy is on the open side, one block from the centre.
  for (int z = 4; z <= 8; ++z)
    for (int y = 1; y <= 4; ++y) Play::Put(1, Floor + y, z, 5);
  Play::Pass(0.5);
  VoxelExplosion().ExplodeArea(At(-1, 6));
  EXPECT_LT(enemy.hp(), 5);
  EXPECT_EQ(covered.hp(), 5);
  EXPECT_EQ(player->Owner().Get<Health>()->hp(), 5) << "the player's own explosion spares him";
  EXPECT_EQ(Play::Cell(1, Floor + 1, 6), 5) << "stone isn't destroyed";
  // This block is of another kind than the stone above and does give way: its cell is 0, empty,
  // afterwards.
  Play::Put(0, Floor + 1, 9, 1);
  VoxelExplosion().ExplodeArea(At(0, 8));
  EXPECT_EQ(Play::Cell(0, Floor + 1, 9), 0);
}

TEST_F(Weapons, TheHudShowsTheNumberOfArrowsOnceAndWithoutTheOneOnTheBow) {
  const auto& inventory = *player->Owner().Get<Inventory>();
  const int arrows = inventory.GetQuantity(599);
  const auto& hud = *States::GameplayStateConnector::Current();
  const engine::Object& slotCount = *hud.Owner().Find("weaponSlot")->Find("count");
  armed->EquipWeaponWithId(Bow);
  Play::Pass(0.2);
  EXPECT_EQ(hud.arrows->text, engine::Join(arrows, "/64"));
  EXPECT_FALSE(slotCount.Active());

  // Press without Release keeps the bow drawn during the checks, which the command "hold" couldn't
  // do.
  engine::Devices::Press(engine::MouseButton::Left);
  Play::Pass(0.5);
  EXPECT_EQ(hud.arrows->text, engine::Join(arrows - 1, "/64")) << "one lies on the bow";
  // An arrow on the bow is subtracted in the display alone. It leaves the inventory when it is
  // shot.
  EXPECT_EQ(inventory.GetQuantity(599), arrows);
  // The weapon is changed before the button is released, so the arrow isn't shot and returns to
  // the count.
  armed->EquipWeaponWithId(Pistol);
  engine::Devices::Release(engine::MouseButton::Left);
  Play::Pass(0.2);
  EXPECT_EQ(hud.arrows->text, engine::Join(arrows, "/64")) << "it is back in the quiver";
  EXPECT_TRUE(slotCount.Active());
}

TEST_F(Weapons, TheBowUsesTheFirstKindOfArrowThatThePlayerHas) {
  constexpr std::uint16_t Heavy = 202, Plain = 599;
  auto& quiver = *player->Owner().Get<Inventory>();
  const int plain = quiver.GetQuantity(Plain);
  quiver.AddItem(Heavy);
  armed->EquipWeaponWithId(Bow);
  auto& kinds = engine::As<BowController>(armed->weapon())->arrowTemplates;
  // The heavy arrow goes to the front of the list, and the player has both kinds, so the order of
  // the list decides which one is used.
  kinds.insert(
      kinds.begin(),
      engine::Template::FromText(
          R"(<object name="heavy"> <Arrow voxelId="202" damage="3"/> </object>)", "heavy arrow"));
  Health& enemy = PutMob(At(0.4f, 7) + engine::Up);
  Play::Pass(0.1);
  EXPECT_EQ(quiver.currentItemId, Heavy);
  Play::Do("hold MouseLeft 0.8");
  Play::Pass(1);
  // The usual arrow takes 3 of the 5 hit points together with the bow; this one does 3 damage by
  // itself, and the bow's comes on top.
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_EQ(quiver.GetQuantity(Heavy), 0);
  // With the single heavy arrow gone, the bow has gone over to the plain ones, none of which was
  // used.
  EXPECT_EQ(quiver.GetCurrentItemQuantity(), plain);
}

TEST_F(Weapons, GunsPlayTheirAnimationsAndShowTheirOwnCrosshair) {
  armed->EquipWeaponWithId(Pistol);
  auto& gun = *engine::As<WeaponHandler>(armed->weapon());
  auto& animator = gun.Owner().Add<engine::Animator>();
  // A small controller with empty states, in which both triggers work from whatever state is
  // current, so the state's name tells which trigger the gun pulled last.
  animator.controller = engine::Controller::FromText(
      R"(<controller> <trigger name="shot"/> <trigger name="reload"/>
           <any> <to state="Shot" when="shot"/> <to state="Reload" when="reload"/> </any>
           <state name="Idle"/> <state name="Shot"/> <state name="Reload"/> </controller>)",
      "gun");
  gun.crosshair = gun.sprite;
  // With one bullet left, the same click first plays the shot and then, as the magazine is empty,
  // the reload.
  gun.SetBullets(1);
  Play::Pass(0.2);
  const engine::Object& hud = States::GameplayStateConnector::Current()->Owner();
  EXPECT_EQ(hud.Find("weaponCrosshair")->Get<engine::Image>()->sprite, gun.sprite);
  EXPECT_FALSE(hud.Find("crosshair")->Active());
  Play::Do("hold MouseLeft 0.05");
  Play::Pass(0.1);
  EXPECT_EQ(animator.StateName(), "Shot");
  Play::Pass(0.8);
  EXPECT_EQ(animator.StateName(), "Reload");
  armed->Disarm();
  Play::Pass(0.2);
  EXPECT_TRUE(hud.Find("crosshair")->Active());
}

TEST_F(Weapons, WeaponsCanHideTheArmsAndKeepTheAttackButtonsIcon) {
  const engine::Object& hud = States::GameplayStateConnector::Current()->Owner();
  const auto& icon = *hud.Find("attackButton")->Find("icon")->Get<engine::Image>();
  // A copy of the icon, taken before a weapon can change it.
  const auto usualIcon = icon.sprite;
  const auto& arm = *Player::Figure()->rightArm->Get<engine::Renderer>();
  armed->EquipDefaultWeapon();
  Play::Pass(0.2);
  EXPECT_EQ(icon.sprite, armed->weapon()->sprite);
  EXPECT_TRUE(arm.Enabled());

  // The weapon is put away first, so that equipping it again makes a new one from the changed
  // template. That one keeps the flags it was made with, which is why they can be reset at once.
  armed->Disarm();
  Weapon& prototype = *armed->weapons[0]->Get<Weapon>();
  prototype.hidePlayerHands = true;
  prototype.setSpriteOnAttackButton = false;
  armed->EquipDefaultWeapon();
  prototype.hidePlayerHands = false;  // other tests share the template
  prototype.setSpriteOnAttackButton = true;
  Play::Pass(0.2);
  EXPECT_EQ(icon.sprite, usualIcon);
  EXPECT_FALSE(arm.Enabled());
  armed->Disarm();
  EXPECT_TRUE(arm.Enabled());
}

TEST_F(Weapons, KeysSwitchWeaponsBothWaysAndShotgunPelletsScatter) {
  Play::Do("have Bow 1");
  Play::Do("have Shotgun 1");
  armed->EquipWeaponWithId(Pistol);
  // Tab goes forward and Q back through the pistol, the bow and the shotgun. The last step wraps
  // around from the first weapon to the last.
  for (auto [key, weapon] : {std::pair("Tab", Bow), {"Q", Pistol}, {"Q", Shotgun}}) {
    Play::Pass(0.2);
    Play::Do(engine::Join("hold ", key, " 0.1"));
    EXPECT_EQ(armed->weapon()->id, weapon) << key;
  }
  // The wall catches the pellets at one distance, so their marks can be compared.
  for (int x = -3; x <= 3; ++x)
    for (int y = 1; y <= 5; ++y) Play::Put(x, Floor + y, 8, 5);
  Play::Pass(0.5);
  Shoot(Shotgun);
  std::set<float> impacts;
  for (const auto* puff : engine::FindAll<engine::ParticleSystem>())
    if (puff->Owner().TemplateName() == "pop") impacts.insert(puff->Owner().Position().x);
  // The set merges equal positions, so six entries mean that the pellets hit six different places,
  // and the next check keeps them within 1.2 blocks.
  ASSERT_EQ(impacts.size(), 6u) << "the middle and five pellets";
  EXPECT_LT(*impacts.rbegin() - *impacts.begin(), 1.2f);
}

TEST_F(Weapons, GrenadesExplodeOnEnemiesAndTheLastOneSwitchesTheWeapon) {
  // The enemy hangs two blocks up in the path of the throw. The friend stands 1.9 blocks to its
  // side and must come away unhurt.
  Health &enemy = PutMob(At(0.4f, 6) + 2.0f * engine::Up), &friendly = PutMob(At(-1.5f, 6));
  friendly.Owner().Get<Dummy>()->isEnemy = false;
  Play::Do("have Grenade 1");
  Shoot(Thrower);
  Play::Pass(1.5);
  EXPECT_LT(enemy.hp(), 5) << "it explodes when it touches an enemy";
  EXPECT_EQ(friendly.hp(), 5);
  EXPECT_EQ(Play::Do("have Grenade"), "0");
  EXPECT_NE(armed->weapon()->id, Thrower) << "another weapon is taken when no grenade is left";
}

TEST_F(Weapons, LandMinesExplodeOnlyUnderEnemies) {
  auto mine = [] { return Play::Cell(0, Floor + 1, 8); };
  Play::Put(0, Floor + 1, 8, 602);
  // A block beside the mine that the explosion will take away, as proof that it went off.
  Play::Put(1, Floor + 1, 8, 1);
  Play::Pass(0.5);
  Health& friendly = PutMob(At(0, 8));
  friendly.Owner().Get<Dummy>()->isEnemy = false;
  Play::Pass(0.3);
  EXPECT_EQ(mine(), 602);
  // Removed at once, so that the enemy can take the same place with nobody else on the mine.
  engine::DestroyNow(&friendly.Owner());
  Health& enemy = PutMob(At(0, 8));
  Play::Pass(0.3);
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_EQ(mine(), 0);
  EXPECT_EQ(Play::Cell(1, Floor + 1, 8), 0);
}

TEST_F(Weapons, AHostileGrenadeHurtsThePlayerAfterItsFuse) {
  auto& health = *player->Owner().Get<Health>();
  auto& grenade = Combat::Spawn(*engine::Load<engine::Template>("weapons/grenade"), At(0, 2));
  // Set before the throw; a friendly grenade would spare the player.
  grenade.Get<Grenade>()->isFriendly = false;
  grenade.Get<Grenade>()->Throw(At(0, 2) + engine::Up, vec3(0), nullptr);
  // The player is unhurt after 2 seconds and hurt after 3.5, so the fuse has to end in between.
  Play::Pass(2);
  EXPECT_EQ(health.hp(), 5) << "there is time to run";
  Play::Pass(1.5);
  EXPECT_LT(health.hp(), 5);
}

TEST_F(Weapons, BombsDestroyStone) {
  // Dropped from 8 blocks above the floor at z = 10. The stone there must go, while the floor 7
  // blocks nearer to the player stays.
  const vec3 above = At(0, 10) + 8.0f * engine::Up;
  auto& bomb = *Combat::Spawn(*engine::Load<engine::Template>("weapons/bomb"), above).Get<Shell>();
  bomb.Launch(above, vec3(0));
  Play::Pass(2);
  EXPECT_EQ(Play::Cell(0, Floor, 10), 0);
  EXPECT_EQ(Play::Cell(0, Floor, 3), 5);
}

TEST_F(Weapons, ThePlayerUsesTheWeaponsOfHisVehicleUntilItIsDestroyed) {
  Health& enemy = PutMob(At(0.4f, 6));
  engine::Object& tank = engine::CreateObject("tank");
  auto& cannon = tank.Add<WeaponHandler>();
  cannon.damage = 2;
  cannon.range = 0.1f;
  armed->EquipDefaultWeapon();
  // From here on the vehicle's weapon is the current one, in place of the pistol, and hits on the
  // player no longer reach his own hit points.
  armed->OnVehicleEnter({&cannon});
  EXPECT_EQ(armed->weapon(), &cannon);
  player->Owner().Get<Health>()->OnHit(3);
  EXPECT_EQ(player->Owner().Get<Health>()->hp(), 5) << "the tank takes the hits";
  Play::Pass(0.1);
  Play::Do("hold MouseLeft 0.1");
  // One shot of the cannon with its damage of 2 leaves 3 of 5.
  EXPECT_EQ(enemy.hp(), 3);
  // The tank is destroyed while the player still sits in it. Its weapon goes with it, so the dig
  // button must return, and leaving the vehicle afterwards must still work.
  engine::Destroy(&tank);
  Play::Pass(0.2);
  EXPECT_TRUE(
      States::GameplayStateConnector::Current()->IsButtonShown(GameplayActionButton::DIG_BUTTON));
  armed->OnVehicleExit();
  armed->EquipDefaultWeapon();
  EXPECT_EQ(armed->weapon()->id, Pistol);
}

TEST_F(Weapons, TheTankMachineGunHitsOnlyUnarmouredEnemies) {
  Health &left = PutMob(At(-1, 9)), &right = PutMob(At(1, 9)), &armoured = PutMob(At(0, 10)),
         &friendly = PutMob(At(0, 12));
  // The armoured dummy in the middle and the friend behind it stand straight ahead, between the
  // two that may be hit, so the gun has to choose its targets and not just fire along the view.
  armoured.Owner().Get<Dummy>()->isArmoured = true;
  friendly.Owner().Get<Dummy>()->isEnemy = false;
  engine::Object& tank = engine::CreateObject("tank");
  auto& gun = tank.Add<TankMachineGun>();
  gun.damage = 0.1f;
  gun.range = 0.2f;
  gun.distance = 20;
  // Ten shots a second for 2 seconds at 0.1 damage take about 2 hit points in all, so the targets
  // outlive the burst.
  gun.shootingRateHz = 10;
  armed->OnVehicleEnter({&gun});
  Play::Pass(0.1);
  Play::Do("hold MouseLeft 2");
  EXPECT_LT(left.hp(), 5);
  EXPECT_LT(right.hp(), 5);
  EXPECT_EQ(armoured.hp(), 5);
  EXPECT_EQ(friendly.hp(), 5);
}

TEST_F(Weapons, AGunHitsAsOftenAsItsChanceToHit) {
  Health& target = PutMob(At(0, 10));
  // Enough hit points to outlive 600 shots; with the usual 5 the count would stop early.
  target.maxHp = 1000;
  target.SetHp(1000);
  engine::Object& muzzle = engine::CreateObject("muzzle");
  muzzle.SetPosition(At(0, 2) + engine::Up);
  Gun gun;
  gun.chanceToHit = 0.25f;
  for (int i = 0; i < 600; ++i)
    gun.Shoot(
        muzzle, engine::Forward, [](const engine::Object&) { return true; }, &muzzle);
  // 600 * 0.25 gives 150 expected hits of one point each. The standard deviation is about 10.6, so
  // chance alone will hardly leave the margin of 50.
  EXPECT_NEAR(1000 - target.hp(), 150, 50);
}

TEST_F(Weapons, EachDeathOfThePlayerIsReportedOnceAndNeverInAMenu) {
  struct : Survival {
    int deaths = 0;
    void OnPlayerDied() override { ++deaths; }
  } survival;
  auto& health = *player->Owner().Get<Health>();
  States::OpenMenu();
  Play::Pass(0.2);
  // Far more than the 5 hit points, so this kills. The report is held back while the menu is open
  // and comes once play goes on.
  health.OnHit(100);
  Play::Pass(0.2);
  EXPECT_EQ(survival.deaths, 0);
  States::ReturnToPlay();
  Play::Pass(0.2);
  EXPECT_EQ(survival.deaths, 1);
  // The player is whole again after his death, so the next hit is a new death and not the old one
  // reported twice.
  EXPECT_EQ(health.hp(), 5);
  health.OnHit(100);
  Play::Pass(0.2);
  EXPECT_EQ(survival.deaths, 2);
}

TEST_F(Weapons, AHeldWeaponReplacesTheDigButton) {
  const auto& view = *States::GameplayStateConnector::Current();
  using enum GameplayActionButton;
  EXPECT_TRUE(view.IsButtonShown(DIG_BUTTON));
  armed->EquipDefaultWeapon();
  // The buttons change when the display is next updated, so the checks wait a moment after the
  // weapon changes.
  Play::Pass(0.2);
  EXPECT_FALSE(view.IsButtonShown(DIG_BUTTON));
  EXPECT_TRUE(view.IsButtonShown(ATTACK_BUTTON));
  armed->Disarm();
  Play::Pass(0.2);
  EXPECT_TRUE(view.IsButtonShown(DIG_BUTTON));
  EXPECT_FALSE(view.IsButtonShown(ATTACK_BUTTON));
}

TEST_F(Weapons, DrawingAndPuttingAwayAWeaponPlaysSounds) {
  using Common::Managers::Manager;
  using Gameplay::Audio::GameSound;
  // Asks whether the clip is playing at this moment, so it must be called right after the action,
  // before the sound has ended.
  auto isHeard = [](GameSound sound) {
    const auto clip = Manager::Get<Gameplay::Audio::ClipsManager>().GetClipFor(sound);
    return Manager::Get<Common::Managers::SoundsManager>().IsPlayingClip(clip);
  };
  armed->EquipDefaultWeapon();
  EXPECT_TRUE(isHeard(GameSound::BOW_ARM));
  // Gives the first sound time to end before the weapon is put away.
  Play::Pass(1);
  armed->Disarm();
  EXPECT_TRUE(isHeard(GameSound::BOW_DISARM));
}
}  // namespace
