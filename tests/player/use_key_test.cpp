// Tests of the use key and of the other action keys when several things are near the player, and
// while a seat, a mount or a vehicle carries him.
#include "combat/loot.h"
#include "combat/strike.h"
#include "combat/weapons/armed_player.h"
#include "engine/canvas/text.h"
#include "engine/graphics/camera.h"
#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "mobs/pets/pet_manager.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/hover/camera_events_sender.h"
#include "player/hover/voxel_hover_action.h"
#include "player/input/mouse_look_controller.h"
#include "player/inventory/player_data.h"
#include "player/looks/player_graphic.h"
#include "screens/popups/toast_manager.h"
#include "sky/sun_controller.h"
#include "tests/player/riding.h"
#include "vehicles/vehicle_controller.h"

namespace {
using namespace Play;
using engine::Model, engine::vec3;

/// The player stands on a stone floor high above the land, facing along z.
struct OnPlatform : StoreTest {
  // A block's cell is centred on whole coordinates. The floor at height 60 therefore ends at 60.5,
  // and a thing that stands on it is in the cell at height 61.
  static constexpr int Stone = 5, Door = 370, Bench = 403, Lamp = 1279;

  // People only talk if the game's language is English.
  OnPlatform() { setenv("LC_ALL", "C", true); }
  // The environment belongs to the whole process, so the value set here also holds for the tests
  // that run afterwards.
  ~OnPlatform() override { setenv("LC_ALL", "zh_CN.UTF-8", true); }

  static void Begin(const std::string& edition = {}) {
    Start(edition);
    Do("go 0 62 0");
    for (int x = -4; x <= 4; ++x)
      for (int z = -3; z <= 6; ++z) Put(x, 60, z, Stone);
    Player::get()->SetDown({0, 61.3f, 0}, 0);
    Play::Pass(0.5);
  }
  /// Turns the view until the crosshair is on the point.
  static void AimAt(vec3 point) {
    engine::Object& body = Player::get()->Owner();
    engine::Object& eyes = body.GetInChildren<GameUI::MouseLookController>()->Owner();
    // Turning the body and the eyes also moves the camera, which changes the direction to the
    // point. Each round therefore measures again from the new position. The body takes the turn to
    // the side and the eyes take the tilt. In all, 0.8 seconds of game time pass.
    for (int i = 0; i < 8; ++i) {
      const vec3 camera = body.GetInChildren<engine::Camera>()->Owner().Position();
      const vec3 angles = engine::ToEuler(engine::LookRotation(point - camera));
      body.SetAngles({0, angles.y, 0});
      eyes.SetLocalAngles({angles.x, 0, 0});
      Play::Pass(0.1);
    }
  }
  /// Spawns a creature that doesn't walk away.
  static Pettable& Stand(const char* kind, float x, float z) {
    // The creature starts just above the floor's surface at 60.5. The kind must be one that has a
    // Pettable, as the result is dereferenced unchecked.
    Mob& mob = *MobsManager::get()->Spawn(
        {.kind = MobsContainer::GetMobByName(kind), .position = {x, 60.6f, z}});
    mob.DisableBehaviourTree(100);
    Play::Pass(0.3);
    return *mob.Owner().Get<Pettable>();
  }
  static void Press(const std::string& key) {
    // The key is held long enough for frames to see it, and the pause lets its effect happen
    // before the test looks. It also keeps two calls apart, so that they don't count as a double
    // press.
    Do("hold " + key + " 0.1");
    Play::Pass(0.5);
  }
  // The bench is put right before the player, who must face along z, as he does after Begin. A
  // failed assertion leaves only this function, and the calling test goes on. It takes no
  // arguments so that it can also serve as a CarrierCase's function.
  static void SitDown() {
    Put(0, 61, 1, Bench);
    Play::Pass(0.3);
    Press("E");
    ASSERT_TRUE(Seat::Taken());
  }
  static bool IsMounted() { return Player::get()->Movement().IsMounted(); }
};

using UseKey = OnPlatform;

// UseKey and BlockActions are other names for the same fixture, which gives the tests separate
// suites but the same helpers.
TEST_F(UseKey, AnAimedLampIsUsedRatherThanACreatureNearby) {
  Begin();
  Put(0, 61, 3, Stone);
  Put(0, 62, 3, Lamp);
  AimAt({0, 62, 3});
  for (const char* kind : {"Person", "Horse", "Sheep"}) {
    SCOPED_TRACE(kind);
    Pettable& near = Stand(kind, -1.3f, 1.2f);
    if (kind == std::string("Horse")) near.ForceTamed();
    ASSERT_TRUE(engine::FindObject("tamePanel")) << "the creature is close enough to be tamed";
    // The lamp changes to another block with each use, so the value is read anew for each
    // creature.
    const int before = Cell(0, 62, 3);
    const float trust = near.tameValue();
    Press("E");
    EXPECT_NE(Cell(0, 62, 3), before);
    // Without a stroke the trust may sink a little but can't grow.
    EXPECT_LE(near.tameValue(), trust);
    EXPECT_FALSE(IsMounted());
    ASSERT_TRUE(States::IsPlaying());
    // The creature must be gone before the next one comes, or two would stand at the same place.
    engine::DestroyNow(&near.Owner());
  }
}

TEST_F(UseKey, ATrampolineAndALampAreUsedWithoutAiming) {
  constexpr int Trampoline = 1281;
  Begin();
  // This point is in the empty sky, so the crosshair is on nothing and the choice depends on what
  // is near. Other tests use the same point for this.
  AimAt({0, 70, 6});
  Put(0, 61, 1, Lamp);
  Pass(0.3);
  Press("E");
  EXPECT_NE(Cell(0, 61, 1), Lamp) << "the lamp was switched on";
  Put(0, 61, 1, Trampoline);
  Pass(0.3);
  Press("E");
  EXPECT_TRUE(Player::get()->Movement().inCutscene());
}

TEST_F(UseKey, AnAimedAnimalIsUsedRatherThanABenchNearby) {
  Begin();
  // The bench is nearer than the sheep, so the sheep can only win because it is aimed at.
  Put(-1, 61, 1, Bench);
  Pettable& sheep = Stand("Sheep", 0.5f, 3);
  AimAt(sheep.Owner().Position() + 0.6f * engine::Up);
  Press("E");
  EXPECT_GT(sheep.tameValue(), 0);
  EXPECT_FALSE(Seat::Taken());
}

/// The crosshair is on a person who stands behind the thing, four metres from the player.
TEST_F(UseKey, AThingRightBeforeThePlayerIsUsedRatherThanAPersonBehindIt) {
  constexpr int Chest = 1277;
  Begin();
  Pettable& person = Stand("Person", 0, 4.4f);
  // The 0 clears the cell. That round shows that the person can be reached from here, without
  // which the other rounds would prove nothing.
  for (int thing : {0, Lamp, Chest, Bench}) {
    SCOPED_TRACE(thing);
    Put(0, 61, 2, thing);
    AimAt(person.Owner().Position() + 1.4f * engine::Up);
    Press("E");
    EXPECT_EQ(Do("screen") == "States.ChatBotState", thing == 0);
    EXPECT_EQ(Seat::Taken() != nullptr, thing == Bench);
    // A seat, an open screen or a changed position would carry over into the next round, so all
    // three are undone.
    if (auto* seat = Seat::Taken()) seat->GetUp();
    States::ReturnToPlay();
    Player::get()->SetDown({0, 61.3f, 0}, 0);
    Pass(0.5);
  }
}

TEST_F(UseKey, AVehicleBeforeThePlayerIsUsedRatherThanAPersonFartherAway) {
  Begin();
  AimAt({0, 70, 6});
  Stand("Person", 1.5f, 4);
  engine::Object& car = *engine::Instantiate("vehicles/Car/Car");
  // The car's centre is about 3.4 metres away and the person about 4.3.
  car.SetPosition({-1, 61.2f, 3.2f});
  car.SetAngles({0, 90, 0});
  Pass(1);
  Press("E");
  EXPECT_TRUE(VehicleController::Driven());
}

TEST_F(UseKey, ATameAnimalGivesWayToAPersonAndToAWildAnimal) {
  Begin();
  AimAt({0, 70, 6});
  Stand("Sheep", -3, -2).ForceTamed();  // the companion, which can't be stroked
  Pettable& cow = Stand("Cow", 0, 1.7f);
  while (!cow.tamed()) cow.Tame();
  // Each stroke may have made the cow walk, so its behaviour is switched off and it is put back to
  // its place.
  cow.Owner().Get<Mob>()->SetEnabled(false);
  cow.Owner().SetPosition({0, 60.6f, 1.7f});
  // The pig is about 2.8 metres away and the cow 1.7. The pig is chosen although it is farther,
  // because it isn't tame yet.
  Pettable& pig = Stand("Pig", 1.2f, 2.5f);
  Press("E");
  EXPECT_GT(pig.tameValue(), 0);
  engine::DestroyNow(&pig.Owner());
  Stand("Person", 0, 4);
  Press("E");
  EXPECT_EQ(Do("screen"), "States.ChatBotState");
}

TEST_F(UseKey, AChestComesBeforeTheCarThatThePlayerHasJustLeft) {
  constexpr int Chest = 1277;
  Begin();
  Do("drive vehicles/Car/Car");
  Pass(1);
  // The position is copied while the player still drives, because Driven() gives nothing once he
  // has got out.
  const vec3 car = VehicleController::Driven()->Owner().Position();
  const Player& player = *Player::get();
  auto putChestBeforeThePlayer = [&](float aside) {
    const vec3 ahead = player.Owner().Forward();
    // Half a unit above the feet is the middle of the cell they stand in, and rounding gives the
    // cell's whole coordinates. The last term moves the place to the side by the given distance.
    const vec3 place = glm::round(player.Feet() + 1.5f * ahead + 0.5f * engine::Up +
                                  aside * glm::cross(engine::Up, ahead));
    Put(int(place.x), int(place.y), int(place.z), Chest);
  };
  Press("E");
  ASSERT_FALSE(VehicleController::Driven());
  putChestBeforeThePlayer(0);
  Pass(0.3);
  // The car is still in reach, but the first press goes to the chest. Once that is open it no
  // longer takes the key, and the next press gets into the car.
  Press("E");
  EXPECT_FALSE(VehicleController::Driven());
  Pass(2);  // the chest is open now
  Press("E");
  EXPECT_TRUE(VehicleController::Driven());

  Press("E");
  // This chest stands one unit aside, and the player turns to the car before he presses.
  putChestBeforeThePlayer(1);
  Pass(4);
  AimAt(car);
  Press("E");
  EXPECT_TRUE(VehicleController::Driven()) << "he still aims at the car, so he means it";
}

TEST_F(UseKey, ADoublePressGetsOnAndNotOffAgain) {
  Begin();
  auto pressTwice = [](const std::string& key) {
    for (int i = 0; i < 2; ++i) {
      Do("hold " + key + " 0.1");
      // The second press starts 0.2 seconds after the first. Press would wait longer, and its
      // second call would count as a wish to get off, as the single G below does.
      Play::Pass(0.1);
    }
    Play::Pass(0.5);
  };
  Pettable& horse = Stand("Horse", 0, 2);
  horse.ForceTamed();
  pressTwice("G");
  EXPECT_TRUE(IsMounted());
  Press("G");
  EXPECT_FALSE(IsMounted());
  engine::DestroyNow(&horse.Owner());
  Do("drive vehicles/Car/Car");
  Pass(1);
  Press("E");
  pressTwice("E");
  EXPECT_TRUE(VehicleController::Driven());
}

TEST_F(UseKey, TheButtonThatPlacesTheLastChairOpensTheMenuOnlyWhenPressedAgain) {
  Begin();
  AimAt({0, 60.5f, 3});
  Do("have Chair 1");
  Do("held 400");
  // The button stays down long after the chair is gone. The same press must not go on to open the
  // menu, which takes a new one.
  Do("hold MouseRight 2");
  EXPECT_EQ(Do("have Chair"), "0");
  EXPECT_TRUE(States::IsPlaying());
  Do("hold MouseRight 0.1");
  Pass(0.2);
  EXPECT_EQ(Do("screen"), "States.PauseState");
}

TEST_F(UseKey, APersonOnADanceFloorDancesInsteadOfTalking) {
  constexpr int DanceFloor = 571;
  Begin();
  AimAt({0, 70, 6});
  Stand("Person", 0, 3);
  Press("E");
  ASSERT_EQ(Do("screen"), "States.ChatBotState");
  Do("press returnButton");
  Pass(1);
  // The floor goes into the cell where the person already stands, so he changes his answer without
  // being spawned again.
  Put(0, 61, 3, DanceFloor);
  Pass(1);
  Press("E");
  EXPECT_EQ(Do("screen"), "States.RhythmicMinigameState");
}

/// On a hillside, the edge of the step hides most of what stands below it.
TEST_F(UseKey, AChestOnAnotherStepCanBeOpened) {
  constexpr int Chest = 1277;
  Begin();
  AimAt({0, 70, 6});
  for (int step : {-1, 0, 1}) {
    SCOPED_TRACE(step);
    // Each round writes the whole column again, so the opened chest of the last round is replaced.
    // The chest is at height 60, 61 or 62, which is one step below the player, on his level or one
    // step above.
    Put(0, 60, 2, step < 0 ? Chest : Stone);
    Put(0, 59, 2, Stone);
    Put(0, 61, 2, step == 0 ? Chest : step > 0 ? Stone : 0);
    Put(0, 62, 2, step > 0 ? Chest : 0);
    Pass(0.5);
    ASSERT_TRUE(engine::FindObject("useButton"));
    Press("E");
    Pass(1);
    EXPECT_FALSE(engine::FindObject("useButton")) << "the chest is open";
  }
}

TEST_F(UseKey, ThingsBehindAWallCantBeUsed) {
  Begin();
  AimAt({0, 70, 6});
  Stand("Person", 0, 3);
  EXPECT_TRUE(engine::FindObject("useButton"));
  // Three blocks reach from the floor to above the player's head, so no line of sight passes over
  // them.
  for (int y : {61, 62, 63}) Put(0, y, 2, Stone);
  Pass(0.2);
  EXPECT_FALSE(engine::FindObject("useButton"));
}

TEST_F(UseKey, AHorseNearbyCanBeTamedAndRiddenWithoutAiming) {
  Begin();
  AimAt({0, 70, 6});
  Pettable& horse = Stand("Horse", 0, 2.5f);
  Press("G");
  EXPECT_FALSE(IsMounted()) << "the horse isn't tamed yet";
  auto pressNearIt = [&](const char* key) {  // the horse moves away after each stroke
    horse.Owner().SetPosition({0, 60.6f, 2});
    Pass(0.1);
    Press(key);
  };
  // The number of strokes isn't fixed, so the loop ends as soon as the horse is tame. The limit of
  // 12 keeps a failure from running forever.
  for (int i = 0; i < 12 && !horse.tamed(); ++i) pressNearIt("E");
  ASSERT_TRUE(horse.following());
  pressNearIt("M");
  EXPECT_FALSE(horse.following());
  // On a tame horse, E doesn't mount. Only G does, and the same key gets off again.
  Press("E");
  EXPECT_FALSE(IsMounted());
  Press("G");
  EXPECT_TRUE(IsMounted());
  EXPECT_FALSE(engine::FindObject("tamePanel"));
  Press("G");
  EXPECT_FALSE(IsMounted());
}

using BlockActions = OnPlatform;

void Allow(std::vector<HoverActionType> actions) {
  auto& view = *States::GameplayStateConnector::Current();
  auto& sender = *Player::get()->Owner().Get<CameraEventsSender>();
  sender.allowedActions = std::move(actions);
  // The sender is set up again after the list has changed, so that its actions fit the new list.
  sender.InitializeWithConnector(view, *view.analog, *view.analogButton);
}

TEST_F(BlockActions, DiggingDoesntRemoveTameableAnimals) {
  Begin();
  // The sheep survives only if taming is allowed and it carries no loot. Either of the other cases
  // lets the digging key remove it.
  const struct {
    bool taming, loot, survives;
  } cases[] = {{true, false, true}, {true, true, false}, {false, false, false}};
  for (const auto& test : cases) {
    using enum HoverActionType;
    Allow({COMMON, test.taming ? TAME_MOBS : DOORS});
    // The Ref becomes null when its object is destroyed, which the check below relies on. A plain
    // pointer would dangle.
    engine::Ref<engine::Object> sheep = Stand("Sheep", 0, 3).Owner();
    if (test.loot) sheep->Add<Loot>();
    AimAt(sheep->Position() + 0.6f * engine::Up);
    Press("MouseLeft");
    Pass(2);
    EXPECT_EQ(sheep != nullptr, test.survives) << test.taming << test.loot;
    engine::DestroyNow(sheep);
  }
}

TEST_F(BlockActions, AnObjectCanForbidDiggingAndRotatingItsBlock) {
  constexpr int Chest = 1277;
  Begin();
  Put(0, 61, 3, Chest);
  // This is a little below the middle of the chest, on the side that faces the player.
  AimAt({0, 60.9f, 3});
  const auto& aim = Player::get()->Owner().Get<CameraEventsSender>()->raycastHitInfo();
  auto& chest = *aim.collider->Owner().GetInParents<InteractiveObject>();
  EXPECT_TRUE(engine::FindObject("rotateBlockButton"));
  chest.isDestroyable = chest.isRotatable = false;
  Press("MouseLeft");
  EXPECT_FALSE(engine::FindObject("rotateBlockButton"));
  // The test must stop here if the block is gone, because chest refers to an object that would
  // have gone with it.
  ASSERT_EQ(Cell(0, 61, 3), Chest);
  chest.isDestroyable = true;
  Press("MouseLeft");
  EXPECT_EQ(Cell(0, 61, 3), 0);
}

TEST_F(BlockActions, ThePlaceButtonPutsATrainOnRailsWhateverBlockIsHeld) {
  constexpr int Rails = 350;
  Begin();
  Allow({HoverActionType::COMMON, HoverActionType::TRAIN_PLACEMENT});
  for (int x = -3; x <= 3; ++x) Put(x, 61, 3, Rails);
  // Rails are flat, so the aim is just above the floor's surface at 60.5.
  AimAt({0, 60.55f, 3});
  EXPECT_FALSE(engine::FindObject("Locomotive"));
  Press("MouseRight");
  EXPECT_TRUE(engine::FindObject("Locomotive"));
  // The train is an object and not a block: the cell above the rails stays empty.
  EXPECT_EQ(Cell(0, 62, 3), 0);
}

TEST_F(BlockActions, ATrainWithoutRailsIsRefusedWithAWord) {
  constexpr int Locomotive = 660;
  Begin();
  PlayerData::get().playerItems.AddToBlocks(Locomotive, 1);
  Dunmarl::ExampleInventory::HeldBlock = Locomotive;
  AimAt({0, 60.5f, 3});
  Press("MouseRight");
  const Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
  // The loop waits up to 10 seconds of game time for the toast.
  for (int i = 0; i < 100 && !toast.showing(); ++i) Pass(0.1);  // other messages come first
  EXPECT_EQ(toast.Owner().GetInChildren<engine::Text>()->text, "Put it onto rails!");
  // The refused locomotive stays in the inventory.
  EXPECT_EQ(PlayerData::get().playerItems.GetCraftableCountByBlock(Locomotive), 1);
}

TEST_F(BlockActions, InEditModeEvenADistantAimedBlockHasAnOutline) {
  Begin();
  const Model& outline = *engine::FindFirst<SelectedBlock>()->Owner().Get<Model>();
  AimAt({0, 60.5f, 3});
  // While a custom action is set, nothing else touches the outline.
  auto& sender = *Player::get()->Owner().Get<CameraEventsSender>();
  sender.GetHoverAction<VoxelHoverAction>()->SetCustomAddAction(
      ButtonAction::Of<&CameraEventsSender::mainInput>(sender), true);
  Put(0, 62, 12, Stone);
  AimAt({0, 62, 12});
  Dunmarl::Engine::EditMode = true;
  Pass(0.2);
  EXPECT_TRUE(outline.visible) << "the cursor has a longer range than digging";
  AimAt({0, 70, 6});
  EXPECT_FALSE(outline.visible);
  // The flag is static and outlives the test, so it has to be reset for the tests that follow. The
  // checks above are EXPECTs, which don't leave the function early.
  Dunmarl::Engine::EditMode = false;
}

TEST_F(UseKey, ARiderDismountsToSitDown) {
  Begin();
  Pettable& horse = Stand("Horse", 0, 2);
  horse.ForceTamed();
  Ride(horse.Owner());
  // The player is still on the horse when he presses E at the bench. Sitting down has to end the
  // ride first, since he can have one carrier at a time.
  SitDown();
  EXPECT_FALSE(IsMounted());
}

TEST_F(UseKey, TheHintAboutRidingEndsWithTheRide) {
  Begin();
  Pettable& horse = Stand("Horse", 0, 2);
  horse.ForceTamed();
  Ride(horse.Owner());
  const Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
  auto explains = [&] {
    return toast.showing() && toast.Owner().GetInChildren<engine::Text>()->text.starts_with(
                                  "Press V to see yourself ride");
  };
  for (int i = 0; i < 100 && !explains(); ++i) Pass(0.1);  // other messages come first
  ASSERT_TRUE(explains());
  Player::get()->SetDown({0, 61.3f, 0});
  // No time passes between getting off and this check, so the hint must end at once and not merely
  // run out.
  EXPECT_FALSE(explains());
}

TEST_F(UseKey, ACreatureWithAHumanFigureTalksOnlyIfTheSceneAllowsIt) {
  Begin();
  AimAt({0, 70, 6});
  // The sheep gets a human figure on its first child. While talkWithMobs is off, the use button
  // doesn't appear for it.
  Stand("Sheep", 0, 2).Owner().Child(0).Add<PlayerGraphic>().isNPC = true;
  Pass(0.1);
  EXPECT_FALSE(engine::FindObject("useButton"));
  Manager::Get<PetManager>().talkWithMobs = true;
  Pass(0.1);
  Press("E");
  Pass(2);
  EXPECT_EQ(Do("screen"), "States.ChatBotState");
  EXPECT_EQ(log.find("error: "), std::string::npos) << log;
}

TEST_F(OnPlatform, FlatWaterFollowsTheCameraAndTintsTheViewBelowIt) {
  Begin();
  engine::Object& water = *engine::Instantiate("flat-water");
  // The first pair gives the list its type, and the second is converted to it. Below the surface
  // the tint has the alpha 0.7, above it none.
  for (auto [height, alpha] : {std::pair{99.5f, 0.7f}, {101.0f, 0.0f}}) {
    water.Find("diver")->SetPosition({0, height, 0});
    Pass(0.2);
    EXPECT_EQ(water.Find("tint")->Get<engine::Image>()->color.a, alpha);
  }
}

struct CarrierCase {
  const char* name;
  void (*getOn)();
};
// The test framework finds this function by its argument's type. PrintToStringParamName makes the
// test names from its output, so each name must be unique and consist of letters, digits or
// underscores.
void PrintTo(const CarrierCase& carrier, std::ostream* out) { *out << carrier.name; }

struct Carriers : OnPlatform, testing::WithParamInterface<CarrierCase> {};

TEST_P(Carriers, ResettingHisPositionFreesThePlayerFromSeatsAndVehicles) {
  Begin();
  GetParam().getOn();
  ASSERT_TRUE(Player::get()->Carrier());
  States::OpenMenu("Modes");
  Pass(0.3);
  Do("press resetPosition");
  Pass(1);
  EXPECT_FALSE(Player::get()->Carrier());
  const auto& words = Manager::Get<ToastManager>().toasterInstance()->Owner();
  // Both sides are bools: the message about the workshop must appear for the car and be absent for
  // the other three. The name is compared as a std::string, since comparing two char pointers
  // would compare addresses.
  EXPECT_EQ(words.GetInChildren<engine::Text>(engine::Search::All)->text.find("Workshop") !=
                std::string::npos,
            GetParam().name == std::string("Car"))
      << "only a vehicle is packed up";
  const vec3 start = Dunmarl::Engine::EngineInstance->startPlayerPosition;
  EXPECT_LT(glm::distance(Player::get()->Owner().Position(), start), 1);
}

TEST_P(Carriers, TheWeaponIsPutAwayAtDawnWhileThePlayerIsCarried) {
  Begin("monster-nights");
  Player::get()->Owner().Get<Health>()->invulnerability = true;
  auto passUntil = [](float time) {
    // The clock is set just before the wanted time and then runs across it, so that the change
    // happens as it does in play.
    SunController::Current()->SetCurrentTimeOfDay(time - 0.0005f);
    Play::Pass(1);
  };
  passUntil(0.916f);
  // The weapon has to be in hand before the player gets on, or the check at dawn would pass for no
  // reason.
  ASSERT_TRUE(ArmedPlayer::get()->weapon());
  GetParam().getOn();
  EXPECT_EQ(Combat::PlayersVehicle() != nullptr, GetParam().name == std::string("Car"));
  passUntil(0.25f);
  // If he had lost his carrier by now, the last check would say nothing about a carried player.
  ASSERT_TRUE(Player::get()->Carrier());
  EXPECT_FALSE(ArmedPlayer::get()->weapon());
}

INSTANTIATE_TEST_SUITE_P(Each, Carriers,
                         testing::Values(CarrierCase{"Bench", OnPlatform::SitDown},
                                         CarrierCase{"Horse",
                                                     [] {
                                                       Pettable& horse =
                                                           OnPlatform::Stand("Horse", 0, 2);
                                                       horse.ForceTamed();
                                                       Ride(horse.Owner());
                                                     }},
                                         CarrierCase{"Trampoline",
                                                     [] {
                                                       // The trampoline is two units ahead and is aimed at,
                                                       // and using it makes it the player's carrier.
                                                       // Lambdas without captures convert to the plain
                                                       // function pointer in CarrierCase.
                                                       Put(0, 61, 2, 1281);
                                                       OnPlatform::AimAt({0, 60.9f, 2});
                                                       OnPlatform::Press("E");
                                                     }},
                                         CarrierCase{"Car", [] { Do("drive vehicles/Car/Car"); }}),
                         testing::PrintToStringParamName());
}  // namespace
