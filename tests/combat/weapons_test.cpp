// Weapons in the game itself, with mouse and keys.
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

TEST(AimAssist, FindsTheOutlineAndTheWayToIt) {
  const auto outline =
      Crosshair::Outline({{0, 0}, {4, 0}, {2, 1}, {4, 4}, {0, 4}, {2, 0}, {3, 3}, {0, 2}});
  EXPECT_EQ(outline, (std::vector<vec2>{{0, 0}, {4, 0}, {4, 4}, {0, 4}}));
  EXPECT_EQ(Crosshair::DistanceTo(outline, {1, 3}), 0);
  EXPECT_FLOAT_EQ(Crosshair::DistanceTo(outline, {6, 2}), 2);
  EXPECT_FLOAT_EQ(Crosshair::DistanceTo(outline, {7, 8}), 5);
}

TEST(VoxelExplosion, FallsOffWithTheDistance) {
  VoxelExplosion explosion;
  explosion.baseDamage = 1;
  EXPECT_FLOAT_EQ(explosion.Damage(0), 4);
  EXPECT_FLOAT_EQ(explosion.Damage(2.5f), 3.25f);
  EXPECT_FLOAT_EQ(explosion.Damage(5), 1);
  EXPECT_FLOAT_EQ(explosion.Damage(50), 1) << "nobody is healed";
}

/// An enemy who stands still.
class Dummy : public engine::Component, public IFighting {
 public:
  bool isEnemy = true, isArmoured = false;
  DESCRIBE(Dummy, engine::Component)
  bool IsEnemy() const override { return isEnemy; }
  bool IsArmoured() const override { return isArmoured; }
};
REGISTER_COMPONENT(Dummy)

/// The player stands on a stone floor high above the land, and looks along z.
struct Weapons : Play::StoreTest {
  static constexpr int Floor = 60;
  Weapons() {
    Play::Start("monster-nights");
    engine::FindTagged("Player")->SetPosition({0, Floor + 3, 0});
    for (int x = -3; x <= 3; ++x)
      for (int z = -2; z <= 14; ++z) Play::Put(x, Floor, z, 5);
    player = Player::get();
    player->SetDown({0, Floor + 0.5f, 0}, 0);
    player->Owner().Find("Main Camera")->SetLocalAngles({});
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Play::Pass(1);
    armed = ArmedPlayer::get();
  }
  static Health& Put(vec3 feet) {
    engine::Object& dummy = engine::CreateObject("dummy");
    dummy.SetPosition(feet);
    dummy.Add<engine::Body>().kinematic = true;
    auto& box = dummy.Add<engine::BoxCollider>();
    box.center = {0, 0.9f, 0};
    box.size = {0.8f, 1.8f, 0.8f};
    engine::Object& seen = engine::CreateObject("seen", &dummy);
    seen.SetLocalPosition({0, 0.9f, 0});
    seen.SetLocalScale({0.8f, 1.8f, 0.8f});
    seen.Add<engine::Model>().mesh = engine::Load<engine::Mesh>("models/cube");
    dummy.Add<CrosshairTarget>();
    dummy.Add<Dummy>();
    auto& health = dummy.Add<Health>();
    health.maxHp = 5;
    health.SetHp(5);
    return health;
  }
  static vec3 At(float x, float z) { return {x, Floor + 0.5f, z}; }
  void Shoot(int weapon, double seconds = 0.05) {
    armed->EquipWeaponWithId(weapon);
    Play::Pass(0.1);
    Play::Do(engine::Join("hold MouseLeft ", seconds));
    Play::Pass(0.05);
  }

  /// As well as a hand can, so many degrees beside it.
  void LookAt(vec3 point, float beside) {
    const vec3 way = engine::Normalized(point - player->Eyes().Position()),
               ahead = player->Eyes().Forward();
    const vec2 turn(std::atan2(way.x, way.z) - std::atan2(ahead.x, ahead.z),
                    std::asin(way.y) - std::asin(ahead.y));
    player->Owner().GetInChildren<GameUI::MouseLookController>()->Turn(glm::degrees(turn) +
                                                                       vec2(beside, 0));
  }

  engine::Ref<Player> player;
  ArmedPlayer* armed = nullptr;
  static constexpr int Pistol = 1, Bow = 2, Shotgun = 4, SniperRifle = 5, Thrower = 6;
};

TEST_F(Weapons, TheFingerOnTheScopeTurnsTheView) {
  namespace Devices = engine::Devices;
  Devices::Touch(1, {640, 500});
  Play::Pass(0.1);
  Devices::Lift(1);
  armed->EquipWeaponWithId(SniperRifle);
  Play::Pass(0.5);
  const vec2 scope = engine::FindObject("scopeButton")->Get<engine::Area>()->OnScreen().Center();
  const float before = player->Owner().Angles().y;
  Devices::Touch(1, scope);
  Play::Pass(0.2);
  for (int i = 1; i <= 5; ++i) {
    Devices::Touch(1, scope - vec2(20 * i, 0));
    Play::Pass(0.05);
  }
  EXPECT_LT(std::remainder(player->Owner().Angles().y - before, 360.0f), -1);
  EXPECT_TRUE(engine::FindObject("scopeFrame")) << "and the rifle still aims";
}

TEST_F(Weapons, HelpABadShotButNotThroughWalls) {
  Health& enemy = Put(At(0.7f, 8));
  const vec3 view = player->Eyes().Forward();
  Shoot(Pistol);
  EXPECT_EQ(enemy.hp(), 4);
  EXPECT_EQ(player->Eyes().Forward(), view) << "the view is the player's own";
  for (int x = -2; x <= 3; ++x)
    for (int y = 1; y <= 4; ++y) Play::Put(x, Floor + y, 5, 5);
  Play::Pass(0.5);
  Shoot(Pistol, 1);
  EXPECT_EQ(enemy.hp(), 4);
}

TEST_F(Weapons, TellBeforeTheShotWhetherItWillHit) {
  auto ring = [] {
    Play::Pass(0.3);
    const auto color = States::GameplayStateConnector::Current()
                           ->Owner()
                           .Find("aimCircle")
                           ->Get<engine::Image>()
                           ->color;
    return color.g < 0.5f ? "red" : color.b < 0.5f ? "orange" : "white";
  };
  armed->EquipWeaponWithId(Shotgun);
  EXPECT_STREQ(ring(), "white");
  Health& enemy = Put(At(0.5f, 13.5f));
  EXPECT_STREQ(ring(), "orange") << "too far away";
  enemy.Owner().SetPosition(At(0.5f, 5));
  EXPECT_STREQ(ring(), "red");
}

TEST_F(Weapons, CountEachEnemyOnce) {
  struct : Quests {
    int killed = 0;
    void IncreaseQuestOfType(QuestType type, int) override { killed += type == QuestType::KillX; }
  } quests;
  Health& enemy = Put(At(0, 4));
  enemy.SetHp(1);
  Shoot(Pistol, 1.5);
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_EQ(quests.killed, 1);
}

TEST_F(Weapons, SpreadTheLessTheFarther) {
  Health &near = Put(At(-0.5f, 3)), &far = Put(At(0.6f, 9.5f)), &beyond = Put(At(0, 13.5f));
  Shoot(Shotgun);
  EXPECT_LT(near.hp(), far.hp());
  EXPECT_LT(far.hp(), 5);
  EXPECT_EQ(beyond.hp(), 5);
}

TEST_F(Weapons, ShootArrowsThatAreKeptWithTheWorld) {
  auto& quiver = *player->Owner().Get<Inventory>();
  Health& enemy = Put(At(0.4f, 7) + engine::Up);
  const int arrows = quiver.GetQuantity(599);
  Shoot(Bow, 0.8);
  Play::Pass(1);
  EXPECT_EQ(enemy.hp(), 2) << "the bow's damage and the arrow's";
  EXPECT_EQ(quiver.GetQuantity(599), arrows - 1);
  EXPECT_EQ(engine::FindObject("arrow"), nullptr);

  player->Owner().Get<Health>()->OnHit(2);
  player->Owner().Add<Armor>().Init(3);
  player->Owner().Get<Health>()->OnHit(1);
  Play::Pass(0.1);
  ASSERT_TRUE(Play::Worlds().SaveWorldAndData());
  const std::string home = Play::Worlds().GetCurrentWorld().uniqueId;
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

/// Each of them against each monster, by a player who stays where he is and aims a little beside.
TEST_F(Weapons, BeatEveryMonster) {
  struct : Quests {
    int killed = 0;
    void IncreaseQuestOfType(QuestType type, int) override { killed += type == QuestType::KillX; }
  } quests;
  player->Owner().Get<Health>()->invulnerability = true;
  Play::Do("have Grenade 60");
  Play::Do("hold V 0.1");  // through his own eyes
  for (const char* kind : {"Zombie", "Spider", "Ghost", "Digger"})
    for (int weapon = Pistol; weapon <= Thrower; ++weapon) {
      SCOPED_TRACE(engine::Join("weapon ", weapon, " on a ", kind));
      quests.killed = 0;
      armed->EquipWeaponWithId(weapon);
      Play::Do(engine::Join("creature ", kind, " 0.6 ", Floor + 1, " 8"));
      Play::Pass(0.1);
      engine::Ref<engine::Object> monster = engine::FindObject(kind);
      ASSERT_NE(monster, nullptr);
      int seconds = 0;
      for (; seconds < 30 && monster && !monster->Get<Health>()->IsDead(); ++seconds) {
        player->SetDown(At(0, 0));  // where the last blow pushed him from
        LookAt(monster->Get<engine::Collider>()->WorldBounds().center, seconds % 2 ? 1.5f : -1.5f);
        Play::Do("hold MouseLeft 0.7");
        Play::Pass(0.3);
      }
      EXPECT_LT(seconds, 15);
      Play::Pass(4);
      EXPECT_EQ(monster, nullptr) << "the dead don't stay";
      EXPECT_EQ(quests.killed, 1);
      if (monster) engine::DestroyNow(monster);
    }
}

/// Nobody loads a gun by taking another one for a moment.
TEST_F(Weapons, KeepTheirMagazines) {
  Shoot(Pistol, 1);
  const int left = armed->weapon()->supply().left;
  EXPECT_LT(left, 8);
  Play::Do("have Bow 1");
  auto turnWheel = [&](float notches) {
    engine::Devices::TurnWheel({0, notches});
    Play::Pass(0.1);
    return armed->weapon()->id;
  };
  EXPECT_EQ(turnWheel(-1), Bow);
  EXPECT_EQ(turnWheel(1), Pistol);
  EXPECT_EQ(armed->weapon()->supply().left, left);
}

/// He opens the menu with a drawn bow.
TEST_F(Weapons, AreLoweredBelowOtherScreens) {
  auto& quiver = *player->Owner().Get<Inventory>();
  const int arrows = quiver.GetQuantity(599);
  armed->EquipWeaponWithId(Bow);
  States::OpenMenu();
  Play::Pass(0.5);
  armed->weapon()->OnPress();
  Play::Pass(0.5);
  States::ReturnToPlay();
  Play::Pass(0.5);
  EXPECT_EQ(quiver.GetQuantity(599), arrows);
  EXPECT_EQ(engine::FindObject("arrow"), nullptr);
}

TEST_F(Weapons, BlowUpEnemiesAndWhatIsAroundThem) {
  Health &enemy = Put(At(0, 6)), &covered = Put(At(2.5f, 6));
  for (int z = 4; z <= 8; ++z)
    for (int y = 1; y <= 4; ++y) Play::Put(1, Floor + y, z, 5);
  Play::Pass(0.5);
  VoxelExplosion().ExplodeArea(At(-1, 6));
  EXPECT_LT(enemy.hp(), 5);
  EXPECT_EQ(covered.hp(), 5);
  EXPECT_EQ(player->Owner().Get<Health>()->hp(), 5) << "it is his own";
  EXPECT_EQ(Play::Cell(1, Floor + 1, 6), 5) << "stone holds";
  Play::Put(0, Floor + 1, 9, 1);
  VoxelExplosion().ExplodeArea(At(0, 8));
  EXPECT_EQ(Play::Cell(0, Floor + 1, 9), 0);
}

TEST_F(Weapons, UseTheFirstKindOfArrowThatThePlayerHas) {
  constexpr std::uint16_t Heavy = 202, Plain = 599;
  auto& quiver = *player->Owner().Get<Inventory>();
  const int plain = quiver.GetQuantity(Plain);
  quiver.AddItem(Heavy);
  armed->EquipWeaponWithId(Bow);
  auto& kinds = engine::As<BowController>(armed->weapon())->arrowTemplates;
  kinds.insert(
      kinds.begin(),
      engine::Template::FromText(
          R"(<object name="heavy"> <Arrow voxelId="202" damage="3"/> </object>)", "heavy arrow"));
  Health& enemy = Put(At(0.4f, 7) + engine::Up);
  Play::Pass(0.1);
  EXPECT_EQ(quiver.currentItemId, Heavy);
  Play::Do("hold MouseLeft 0.8");
  Play::Pass(1);
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_EQ(quiver.GetQuantity(Heavy), 0);
  EXPECT_EQ(quiver.GetCurrentItemQuantity(), plain);
}

TEST_F(Weapons, DriveTheirAnimatorAndShowTheirOwnCrosshair) {
  armed->EquipWeaponWithId(Pistol);
  auto& gun = *engine::As<WeaponHandler>(armed->weapon());
  auto& animator = gun.Owner().Add<engine::Animator>();
  animator.controller = engine::Controller::FromText(
      R"(<controller> <trigger name="shot"/> <trigger name="reload"/>
           <any> <to state="Shot" when="shot"/> <to state="Reload" when="reload"/> </any>
           <state name="Idle"/> <state name="Shot"/> <state name="Reload"/> </controller>)",
      "gun");
  gun.crosshair = gun.sprite;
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

TEST_F(Weapons, CanHideTheArmsAndLeaveTheAttackButtonItsIcon) {
  const engine::Object& hud = States::GameplayStateConnector::Current()->Owner();
  const auto& icon = *hud.Find("attackButton")->Find("icon")->Get<engine::Image>();
  const auto usualIcon = icon.sprite;
  const auto& arm = *Player::Figure()->rightArm->Get<engine::Renderer>();
  armed->EquipDefaultWeapon();
  Play::Pass(0.2);
  EXPECT_EQ(icon.sprite, armed->weapon()->sprite);
  EXPECT_TRUE(arm.Enabled());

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

TEST_F(Weapons, SwitchBothWaysAndTheShotgunScatters) {
  Play::Do("have Bow 1");
  Play::Do("have Shotgun 1");
  armed->EquipWeaponWithId(Pistol);
  for (auto [key, weapon] : {std::pair("Tab", Bow), {"Q", Pistol}, {"Q", Shotgun}}) {
    Play::Pass(0.2);
    Play::Do(engine::Join("hold ", key, " 0.1"));
    EXPECT_EQ(armed->weapon()->id, weapon) << key;
  }
  for (int x = -3; x <= 3; ++x)
    for (int y = 1; y <= 5; ++y) Play::Put(x, Floor + y, 8, 5);
  Play::Pass(0.5);
  Shoot(Shotgun);
  std::set<float> impacts;
  for (const auto* puff : engine::FindAll<engine::ParticleSystem>())
    if (puff->Owner().TemplateName() == "pop") impacts.insert(puff->Owner().Position().x);
  ASSERT_EQ(impacts.size(), 6u) << "the middle and five pellets";
  EXPECT_LT(*impacts.rbegin() - *impacts.begin(), 1.2f);
}

TEST_F(Weapons, ThrowGrenadesAsLongAsThereAreAny) {
  Health &enemy = Put(At(0.4f, 6) + 2.0f * engine::Up), &friendly = Put(At(-1.5f, 6));
  friendly.Owner().Get<Dummy>()->isEnemy = false;
  Play::Do("have Grenade 1");
  Shoot(Thrower);
  Play::Pass(1.5);
  EXPECT_LT(enemy.hp(), 5) << "it goes off when it meets an enemy";
  EXPECT_EQ(friendly.hp(), 5);
  EXPECT_EQ(Play::Do("have Grenade"), "0");
  EXPECT_NE(armed->weapon()->id, Thrower) << "he takes another weapon";
}

TEST_F(Weapons, BuryMinesForEnemiesAlone) {
  auto mine = [] { return Play::Cell(0, Floor + 1, 8); };
  Play::Put(0, Floor + 1, 8, 602);
  Play::Put(1, Floor + 1, 8, 1);
  Play::Pass(0.5);
  Health& friendly = Put(At(0, 8));
  friendly.Owner().Get<Dummy>()->isEnemy = false;
  Play::Pass(0.3);
  EXPECT_EQ(mine(), 602);
  engine::DestroyNow(&friendly.Owner());
  Health& enemy = Put(At(0, 8));
  Play::Pass(0.3);
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_EQ(mine(), 0);
  EXPECT_EQ(Play::Cell(1, Floor + 1, 8), 0);
}

TEST_F(Weapons, OfOthersHurtThePlayer) {
  auto& health = *player->Owner().Get<Health>();
  auto& grenade = Combat::Appear(*engine::Load<engine::Template>("weapons/grenade"), At(0, 2));
  grenade.Get<Grenade>()->isFriendly = false;
  grenade.Get<Grenade>()->Throw(At(0, 2) + engine::Up, vec3(0), nullptr);
  Play::Pass(2);
  EXPECT_EQ(health.hp(), 5) << "there is time to run";
  Play::Pass(1.5);
  EXPECT_LT(health.hp(), 5);
}

TEST_F(Weapons, FallFromTheSkyAndBreakStone) {
  const vec3 above = At(0, 10) + 8.0f * engine::Up;
  auto& bomb = *Combat::Appear(*engine::Load<engine::Template>("weapons/bomb"), above).Get<Shell>();
  bomb.Launch(above, vec3(0));
  Play::Pass(2);
  EXPECT_EQ(Play::Cell(0, Floor, 10), 0);
  EXPECT_EQ(Play::Cell(0, Floor, 3), 5);
}

TEST_F(Weapons, OfAVehicleGoWithIt) {
  Health& enemy = Put(At(0.4f, 6));
  engine::Object& tank = engine::CreateObject("tank");
  auto& cannon = tank.Add<WeaponHandler>();
  cannon.damage = 2;
  cannon.range = 0.1f;
  armed->EquipDefaultWeapon();
  armed->OnVehicleEnter({&cannon});
  EXPECT_EQ(armed->weapon(), &cannon);
  player->Owner().Get<Health>()->OnHit(3);
  EXPECT_EQ(player->Owner().Get<Health>()->hp(), 5) << "the tank takes the hits";
  Play::Pass(0.1);
  Play::Do("hold MouseLeft 0.1");
  EXPECT_EQ(enemy.hp(), 3);
  engine::Destroy(&tank);
  Play::Pass(0.2);
  EXPECT_TRUE(
      States::GameplayStateConnector::Current()->IsButtonShown(GameplayActionButton::DIG_BUTTON));
  armed->OnVehicleExit();
  armed->EquipDefaultWeapon();
  EXPECT_EQ(armed->weapon()->id, Pistol);
}

TEST_F(Weapons, OfATankSprayAtAllSoftEnemiesAndAtNobodyElse) {
  Health &left = Put(At(-1, 9)), &right = Put(At(1, 9)), &armoured = Put(At(0, 10)),
         &friendly = Put(At(0, 12));
  armoured.Owner().Get<Dummy>()->isArmoured = true;
  friendly.Owner().Get<Dummy>()->isEnemy = false;
  engine::Object& tank = engine::CreateObject("tank");
  auto& gun = tank.Add<TankMachineGun>();
  gun.damage = 0.1f;
  gun.range = 0.2f;
  gun.distance = 20;
  gun.shootingRateHz = 10;
  armed->OnVehicleEnter({&gun});
  Play::Pass(0.1);
  Play::Do("hold MouseLeft 2");
  EXPECT_LT(left.hp(), 5);
  EXPECT_LT(right.hp(), 5);
  EXPECT_EQ(armoured.hp(), 5);
  EXPECT_EQ(friendly.hp(), 5);
}

TEST_F(Weapons, OfMachinesHitAsOftenAsTheyMay) {
  Health& target = Put(At(0, 10));
  target.maxHp = 1000;
  target.SetHp(1000);
  engine::Object& muzzle = engine::CreateObject("muzzle");
  muzzle.SetPosition(At(0, 2) + engine::Up);
  Gun gun;
  gun.chanceToHit = 0.25f;
  for (int i = 0; i < 600; ++i)
    gun.Shoot(
        muzzle, engine::Forward, [](const engine::Object&) { return true; }, &muzzle);
  EXPECT_NEAR(1000 - target.hp(), 150, 50);
}

/// A death while a menu is open isn't lost, and each one counts.
TEST_F(Weapons, APlayerDiesAsOftenAsHeMust) {
  struct : Survival {
    int deaths = 0;
    void OnPlayerDied() override { ++deaths; }
  } survival;
  auto& health = *player->Owner().Get<Health>();
  States::OpenMenu();
  Play::Pass(0.2);
  health.OnHit(100);
  Play::Pass(0.2);
  EXPECT_EQ(survival.deaths, 0);
  States::ReturnToPlay();
  Play::Pass(0.2);
  EXPECT_EQ(survival.deaths, 1);
  EXPECT_EQ(health.hp(), 5);
  health.OnHit(100);
  Play::Pass(0.2);
  EXPECT_EQ(survival.deaths, 2);
}

TEST_F(Weapons, HideTheToolsWhileTheyAreHeld) {
  const auto& view = *States::GameplayStateConnector::Current();
  using enum GameplayActionButton;
  EXPECT_TRUE(view.IsButtonShown(DIG_BUTTON));
  armed->EquipDefaultWeapon();
  Play::Pass(0.2);
  EXPECT_FALSE(view.IsButtonShown(DIG_BUTTON));
  EXPECT_TRUE(view.IsButtonShown(ATTACK_BUTTON));
  armed->Disarm();
  Play::Pass(0.2);
  EXPECT_TRUE(view.IsButtonShown(DIG_BUTTON));
  EXPECT_FALSE(view.IsButtonShown(ATTACK_BUTTON));
}

TEST_F(Weapons, AreHeardWhenTheyAreDrawnAndPutAway) {
  using Common::Managers::Manager;
  using Gameplay::Audio::GameSound;
  auto isHeard = [](GameSound sound) {
    const auto clip = Manager::Get<Gameplay::Audio::ClipsManager>().GetClipFor(sound);
    return Manager::Get<Common::Managers::SoundsManager>().IsPlayingClip(clip);
  };
  armed->EquipDefaultWeapon();
  EXPECT_TRUE(isHeard(GameSound::BOW_ARM));
  Play::Pass(1);
  armed->Disarm();
  EXPECT_TRUE(isHeard(GameSound::BOW_DISARM));
}
}  // namespace
