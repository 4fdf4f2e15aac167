// Tests of the player's movement on foot, in water, in the air, on mounts and in vehicles.
#include "common/scene/motions.h"
#include "engine/graphics/camera.h"
#include "engine/store/store.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/movement/mountable.h"
#include "player/movement/player_controller.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "ports/quests.h"
#include "tests/voxel/world.h"
#include "voxel/behaviours/cutscene_voxel_events.h"

namespace {
using namespace Dunmarl;
using namespace engine;
using Mode = PlayerMovement::Mode;
using MovingMode = GlobalSettings::MovingMode;

// The ground's surface is at -0.5, because cells reach half a unit to each side of their number.
// Half of the body's height of 1.5 is 0.75, and a gap of about 0.01 remains below the feet.
constexpr float Standing = 0.26f;  // height of the body's middle on the ground of the test

struct Movement : VoxelTest {
  // The world is entered and given half a second before the player is created, so he finds ground
  // under him. The id for water is set first, since the tests fill their pools with block 12.
  Movement() {
    Engine::usefulIDs.waterBlockID = 12;
    GlobalSettings::SetMode(MovingMode::WALKING);
    Enter({0, 0, 0});
    Pass(0.5);
    player = Instantiate(*figure);
    player->GetInChildren<Camera>()->SetEnabled(false);  // rendering isn't needed
    body = player->Get<PlayerMovement>();
    motor = player->Get<CapsuleMotor>();
    Pass(0.1);
  }
  // SetMode stores the mode, so it is deleted here and doesn't reach the next test.
  ~Movement() override { Store::Delete(GlobalSettings::GAME_MODE_PATH); }

  /// Fills cells from one corner to the other.
  static void Fill(Index low, Index high, int block) {
    // Both corners are included. If a coordinate of low is above that of high, nothing is filled.
    // Block 0 empties the cells.
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z)
        for (int x = low.x; x <= high.x; ++x) Put(x, y, z, block);
  }
  // Sets the inputs and lets time pass. They stay set afterwards, so a key counts as held until
  // the next call changes it. The key for sinking isn't touched here, and a test has to set and
  // reset it itself.
  void Go(float seconds, float forward, bool jump = false, int framesASecond = 120) {
    body->playerInputY = forward;
    body->jumpPressed = jump;
    Loop::Run(seconds, 1.0 / framesASecond);
  }
  float Highest(float seconds, float forward, bool jump, int framesASecond = 120) {
    float highest = -99;
    // Looks at the height once in each frame, since a reading only at the end would miss the top
    // of a jump.
    for (float past = 0; past < seconds; past += 1.0f / framesASecond) {
      Go(0.5f / framesASecond, forward, jump, framesASecond);
      highest = std::max(highest, player->Position().y);
    }
    return highest;
  }

  // The tests rely on this arrangement: the movement components are on the root, the camera is two
  // levels below it, and the visible figure is a child of its own, so a vehicle can hide it.
  std::shared_ptr<Template> figure = Template::FromText(
      "<object name='Player' layer='Ignore Raycast' position='0 0.3 0'>"
      "  <Player/> <CapsuleMover radius='0.35' height='1.5' stepOffset='0.55'/> <WaitForWorldLoad/>"
      "  <CapsuleMotor/> <Carried/> <SoundSource/> <PlayerMovement/> <PlayerTravels/> "
      "<PlayerController/>"
      "  <object name='Main Camera'> <object name='camera'> <Camera/> <Camera3rdPerson/> </object>"
      "  </object> <object name='human'> <PlayerGraphic/> </object>"
      "</object>",
      "player of the test");
  // Becomes false when the object is destroyed, which the tests of vehicles use.
  Ref<Object> player;
  Ref<PlayerMovement> body;
  Ref<CapsuleMotor> motor;
};

TEST_F(Movement, WalksAtAConstantSpeedInEveryFrame) {
  // Leaves out the short time of speeding up. From then on each frame must cover 3 / 120 = 0.025,
  // with no jerks where one cell ends and the next begins.
  Go(0.15f, 1);
  for (int frame = 0; frame < 400; ++frame) {
    vec3 before = player->Position();
    Go(1 / 120.0f, 1);
    vec3 moved = player->Position() - before;
    ASSERT_NEAR(moved.z, 3 / 120.0f, 1e-4) << "frame " << frame;
    ASSERT_NEAR(moved.y, 0, 1e-4) << "frame " << frame;
  }
  Go(0.15f, 0);
  vec3 rest = player->Position();
  Go(1, 0);
  EXPECT_EQ(player->Position(), rest);
  Go(1, 0.5f);
  // Half of the stick's way gives a quarter of the speed, since the input counts squared: 3 * 0.5
  // * 0.5 = 0.75.
  EXPECT_NEAR(motor->velocity.z, 3 * 0.25f, 1e-3) << "a stick that is moved by half";
}

TEST_F(Movement, JumpHeightDoesntDependOnTheFrameRate) {
  for (int rate : {20, 60, 144}) {
    // The key is held for only 0.02 seconds, at a fixed rate of 144 frames, so the short press
    // lasts equally long in each round. The following second without the key shows the low jump of
    // 1, and holding the key gives 1.5.
    EXPECT_NEAR(Highest(0.02f, 0, true, 144), Standing, 0.2f);
    EXPECT_NEAR(Highest(1, 0, false, rate), Standing + 1, 0.15f) << rate;
    EXPECT_NEAR(Highest(0.7f, 0, true, rate), Standing + 1.5f, 0.06f) << rate;
    Go(1, 0);
  }
}

TEST_F(Movement, JumpsOntoStepsOfOneCellAutomatically) {
  struct Case {
    const char* what;
    std::vector<std::pair<Index, Index>> stones;
    // Four seconds at speed 3 would be 12, and speeding up costs about 0.15, hence 11.85. A wall
    // at cell 4 begins at 3.5. Less the radius of 0.35 and a small gap, the player stops at 3.14.
    float far, height;  // where it is after 4 seconds
  } cases[] = {
      {"nothing", {}, 11.85f, 0},
      {"one cell, without losing time", {{{-2, 0, 4}, {2, 0, 15}}}, 11.85f, 1},
      {"two cells", {{{-2, 0, 4}, {2, 1, 15}}}, 3.14f, 0},
      {"one cell below a ceiling", {{{-2, 0, 4}, {2, 0, 15}}, {{-2, 2, 0}, {2, 2, 15}}}, 3.14f, 0},
      {"a stair", {{{-2, 0, 3}, {2, 0, 15}}, {{-2, 1, 4}, {2, 1, 15}}}, 11, 2},
  };
  for (const Case& c : cases) {
    // For the case with the ceiling, the step's top is at 0.5 and the ceiling's lower side at 1.5.
    // The body is 1.5 high and doesn't fit into that gap of 1, so it must stay below although the
    // step alone could be climbed.
    for (auto [low, high] : c.stones) Fill(low, high, 5);
    player->SetPosition({0, Standing, 0});
    Go(4, 1);
    // The stair may cost some time, so its distance has a wider tolerance.
    EXPECT_NEAR(player->Position().z, c.far, c.height > 1 ? 1 : 0.15f) << c.what;
    EXPECT_NEAR(player->Position().y, Standing + c.height, 0.01f) << c.what;
    Go(0.3f, 0);
    for (auto [low, high] : c.stones) Fill(low, high, 0);
  }
}

TEST_F(Movement, ClimbsASteepSlopeWithoutRunningIntoTheSteps) {
  // Each step is one cell high and one deep, a slope of 45 degrees.
  for (int step = 0; step < 8; ++step) Fill({-1, step, 3 + step}, {1, step, 15}, 5);
  Go(0.6f, 1);
  // A player who gets stuck never reaches the height, but then the assertion fails and leaves the
  // loop. Half of the full 3 / 60 in each frame is enough.
  while (player->Position().y < 7) {
    const float before = player->Position().z;
    Go(1 / 60.0f, 1, false, 60);
    ASSERT_GT(player->Position().z - before, 1.5f / 60) << "at " << before;
  }
}

TEST_F(Movement, AFlyingPlayerRisesOverAStepFromAnyHeight) {
  Fill({-2, 0, 4}, {2, 0, 15}, 5);
  GlobalSettings::SetMode(MovingMode::FLYING);
  // The start heights go from the ground to above the step in tenths, so the step is met by the
  // feet, the middle of the body and not at all. At 6 a second the player would get to 9 without
  // an obstacle.
  for (float height = 0; height < 1.2f; height += 0.1f) {
    player->SetPosition({0, Standing + height, 0});
    Go(1.5f, 1);
    EXPECT_GT(player->Position().z, 6) << height;
  }
}

TEST_F(Movement, AFlyingPlayerStopsAtOnce) {
  GlobalSettings::SetMode(MovingMode::FLYING);
  Go(0.5f, 0, true);
  // Flying up goes at 4 a second, which is 2 after half a second. Flying forward goes at 6.
  EXPECT_NEAR(player->Position().y, Standing + 0.5f * 4, 0.15f);
  // Gives the player a few frames to stop before the height is taken. After that it must not
  // change at all.
  Go(0.02f, 0);
  float height = player->Position().y, before = player->Position().z;
  Go(1, 1);
  EXPECT_NEAR(player->Position().z - before, 6, 0.15f);
  EXPECT_EQ(player->Position().y, height);
  Go(0.02f, 0);
  vec3 rest = player->Position();
  Go(1, 0);
  EXPECT_EQ(player->Position(), rest);
  // Go doesn't change this input, so it stays set until it is reset below.
  body->fallPressed = true;
  Go(0.4f, 0);
  EXPECT_LT(player->Position().y, height - 0.6f);
  GlobalSettings::SetMode(MovingMode::WALKING);
  body->fallPressed = false;
  Go(1, 0);
  EXPECT_EQ(body->mode(), Mode::WALKING);
  EXPECT_NEAR(player->Position().y, Standing, 0.01f);
}

TEST_F(Movement, TheUnderwaterFogDependsOnTheCameraPosition) {
  // Seven cells of water below the ground, with the surface at -0.5.
  Fill({-3, -7, 3}, {3, -1, 10}, 12);
  Camera& camera = *player->GetInChildren<Camera>();
  struct {
    float body, camera;
    bool hazy;
  } cases[] = {{-4, -3, true}, {-4, 1, false}, {1, -2, true}, {1, 2, false}};
  // In two of the cases body and camera are on different sides of the surface, which shows that
  // the body doesn't matter. The camera is placed after the player because it moves along with
  // him.
  for (auto [body, eyes, hazy] : cases) {
    player->SetPosition({0, body, 6});
    camera.Owner().SetPosition({0, eyes, 6});
    Frame();
    EXPECT_EQ(camera.haze.a > 0, hazy) << "body at " << body << ", camera at " << eyes;
  }
}

TEST_F(Movement, ASwimmerRisesToTheSurfaceAndClimbsOutAtALowShore) {
  const float surface = -0.5f;
  for (int shore : {0, 1, 2}) {
    SCOPED_TRACE(shore);
    Fill({-3, -7, 3}, {3, -1, 10}, 12);
    // Shore 0 adds nothing, so the bank is level with the surface. The other two rise one and two
    // cells above it.
    if (shore) Fill({-3, 0, 11}, {3, shore - 1, 15}, 5);
    player->SetPosition({0, -4, 5});
    Go(0.1f, 0);
    EXPECT_TRUE(body->Underwater());
    EXPECT_GT(player->GetInChildren<Camera>()->haze.a, 0);
    Go(2, 0, true);
    EXPECT_EQ(player->GetInChildren<Camera>()->haze.a, 0) << "the camera is above the surface";
    float floating = player->Position().y;
    EXPECT_NEAR(floating, surface, 0.1f) << "the head is above the water";
    Go(1, 0, true);
    EXPECT_NEAR(player->Position().y, floating, 0.01f) << "the swimmer stays at that height";
    // The jump key is no longer held, so the swimmer has to get out by moving forward alone. The
    // bank begins at 10.5.
    Go(4, 1);
    EXPECT_EQ(body->Underwater(), shore == 2) << "a swimmer climbs one cell, but not two";
    if (shore < 2) {
      EXPECT_GT(player->Position().z, 11);
    }
    Go(0.5f, 0);
  }
  GlobalSettings::SetMode(MovingMode::FLYING);
  player->SetPosition({0, -4, 5});
  // Rising at 4 a second for 3 seconds would lead from -4 to 8, so 4 leaves some room for the way
  // through the water.
  Go(3, 0, true);
  EXPECT_GT(player->Position().y, 4) << "a flying player leaves the water";
}

TEST_F(Movement, ASwimmerGlidesToAStopAfterTheKeyIsReleased) {
  Fill({-3, -14, 2}, {3, -1, 24}, 12);
  for (bool rises : {false, true}) {
    player->SetPosition({0, -10, 4});
    // Gives the swimmer time to come to rest, so that the second round starts like the first.
    Go(5, 0);
    Go(2, 1);
    EXPECT_NEAR(motor->velocity.z, 3, 0.01f);
    const float released = player->Position().z;
    Go(1, 0, rises);
    // Both numbers fit a speed that shrinks by the factor exp(-2), about 0.135, in a second: 3 *
    // 0.135 is 0.4, and the way covered is (3 - 0.4) / 2 = 1.3.
    EXPECT_NEAR(player->Position().z - released, 1.3f, 0.05f) << (rises ? "rising" : "level");
    EXPECT_NEAR(motor->velocity.z, 0.4f, 0.05f);
  }
}

TEST_F(Movement, ThePlayerIsFrozenUntilTheGroundIsLoaded) {
  vec3 nowhere(300, 30, 300);
  player->SetPosition(nowhere);
  Go(2, 1);
  // Neither gravity nor the forward key may move the player while there is no ground. Once the
  // chunks exist, he falls from 30 and lands.
  EXPECT_EQ(player->Position(), nowhere);
  ChunkManager::SpawnChunks(Engine::PositionToChunkIndex(nowhere));
  Go(3, 0);
  EXPECT_NEAR(player->Position().y, Standing, 0.01f);
}

TEST_F(Movement, APlayerBelowTheWorldIsTeleportedUpBesideHisShaft) {
  Fill({4, -20, 4}, {4, -1, 4}, 0);
  player->SetPosition({4, -15.5f, 4});
  // Blocks the place where the player would come out, so he must be set on top of them, and their
  // upper side is at 61.5.
  Fill({3, 61, 3}, {5, 61, 5}, 5);  // in the way
  Go(0.3f, 0);
  const vec3 position = player->Position();
  EXPECT_GT(position.y, 61.5f);
  // Compares only the horizontal distance, because both points have the same height. It is one
  // cell, so he doesn't fall down the same shaft again.
  EXPECT_NEAR(glm::distance(position, {4, position.y, 4}), 1, 0.01f);
}

TEST_F(Movement, AKnockbackMovesThePlayerAndEnds) {
  Player::get()->Push({0, 4, -7});
  Go(0.6f, 0);
  EXPECT_LT(player->Position().z, -0.8f);
  EXPECT_GT(player->Position().z, -2.5f);
  Go(0.5f, 0);
  EXPECT_TRUE(body->IsGrounded());
  // The velocity has to be exactly zero. A small rest would make the player creep.
  EXPECT_EQ(motor->velocity, vec3(0));
}

TEST_F(Movement, JumpsFallsAndDistancesAreReportedToQuests) {
  // Keeps the deepest fall instead of the last one, because landing from the jump is reported too.
  struct Notes : Quests {
    int jumps = 0, deepest = 0;
    std::map<Way, float> ways;
    void OnJump() override { ++jumps; }
    void OnFall(int height) override { deepest = std::max(deepest, height); }
    void OnPlayerWalk(vec3, float distance, Way way) override { ways[way] += distance; }
  } notes;
  Go(1, 1);
  // One second at speed 3, less the 0.15 lost while speeding up.
  EXPECT_NEAR(notes.ways[Quests::Way::WALKING], 2.85f, 0.2f);
  Go(0.05f, 0, true);
  Go(1, 0);
  EXPECT_EQ(notes.jumps, 1);
  // Ten units above standing height, so the fall is reported as 10.
  player->SetPosition({0, 10 + Standing, 0});
  Go(2, 0);
  EXPECT_EQ(notes.deepest, 10);
  EXPECT_LT(notes.ways[Quests::Way::WALKING], 18) << "teleporting isn't walking";
}

TEST_F(Movement, RidesWalkingAndFlyingMounts) {
  auto horse = [](bool flying) {
    Object& mount = CreateObject("horse");
    mount.SetPosition({3, 1, 3});
    mount.Add<BoxCollider>();
    mount.Add<Body>();
    auto& mountable = mount.Add<Mountable>();
    mountable.isFlying = flying;
    return Ref<Mountable>(mountable);
  };
  Ref<Mountable> walker = horse(false), bird = horse(true);
  const auto& view = *player->GetInChildren<Camera3rdPerson>();
  const vec3 stood = player->Position();
  body->Mount(*walker);
  // While mounted, the body remembers where the player would stand without the mount. At first
  // this is where he stood before.
  EXPECT_NEAR(glm::distance(body->PlaceOnFoot().position, stood), 0, 0.01f);
  EXPECT_EQ(body->mode(), Mode::MOUNTED);
  Go(0.5f, 1);
  // A mount is one and a half times as fast as walking: 3 * 1.5 = 4.5.
  EXPECT_NEAR(motor->velocity.z, 4.5f, 0.01f);
  EXPECT_NEAR(player->Position().y, -0.5f + 1.5f, 0.05f) << "a mount and its rider are 3 high";
  EXPECT_EQ(walker->Owner().Parent(), player);
  EXPECT_EQ(Player::get()->Carrier(), &walker->Owner());

  // Changes mounts without getting off. The first one has to be released, or it would stay
  // attached to the player.
  body->Mount(*bird);
  EXPECT_EQ(walker->Owner().Parent(), nullptr);
  EXPECT_EQ(body->mode(), Mode::MOUNTED_FLYING);
  EXPECT_TRUE(view.setFirst()) << "also on the second mount";
  EXPECT_EQ(GlobalSettings::mode(), MovingMode::WALKING)
      << "the stored mode doesn't change during a ride";
  Fill({-3, -7, 3}, {3, -1, 10}, 12);
  player->SetPosition({0, -4, 5});
  Go(3, 0, true);
  EXPECT_GT(player->Position().y, 4) << "flies out of the water";
  body->Unmount();
  EXPECT_FALSE(view.setFirst());
  player->SetPosition({0, 4, 0});
  Go(2, 0);
  EXPECT_EQ(body->mode(), Mode::WALKING);
  EXPECT_NEAR(player->Position().y, Standing, 0.01f);

  // The ceiling's lower side is at 3.5. When the mount disappears, the player has to find room
  // below it.
  Fill({-2, 4, -2}, {2, 4, 2}, 5);
  body->Mount(*walker);
  DestroyNow(&walker->Owner());
  Go(0.1f, 0);
  EXPECT_FALSE(body->IsMounted()) << "the ride ends when the mount is destroyed";
  EXPECT_LT(player->Position().y, 3) << "the player isn't moved through the ceiling";
}

TEST_F(Movement, AMountMeasuresItsModelAndShowsOrHidesItsMarker) {
  Resources::MountContent();
  auto& mount = CreateObject("horse").Add<Mountable>();
  EXPECT_EQ(mount.CalculateMinBoundsY(), 1) << "without a renderer";
  EXPECT_FALSE(mount.TryToFinIndicator());
  // Has to be harmless when there is no marker. The checks at the end use a child that has the
  // component for moving up and down.
  mount.TryToEnableIndicator(true);

  Object& model = *Instantiate("mobs/Horse/figure", &mount.Owner());
  const float offset = mount.GetBottomToCenterOffset();
  EXPECT_NEAR(offset, 0, 0.1f) << "a figure's origin is at its feet";
  mount.Owner().SetPosition({0, 7, 0});
  model.SetLocalPosition({0, -2, 0});
  // The mount itself was moved to height 7, which must not matter. Only the model's place within
  // the mount counts, and lowering it by 2 adds 2.
  EXPECT_NEAR(mount.GetBottomToCenterOffset(), offset + 2, 1e-3);

  Object& marker = CreateObject("marker", &mount.Owner());
  marker.Add<PositonPingPong>();
  // Hides first and shows afterwards, so the second round also proves that an inactive marker is
  // still found.
  for (const bool shown : {false, true}) {
    mount.TryToEnableIndicator(shown);
    EXPECT_EQ(marker.ActiveSelf(), shown);
  }
}

TEST_F(Movement, AnInteractiveCutsceneHoldsThePlayerAndReturnsHim) {
  Object& seat = CreateObject("seat");
  seat.SetPosition({5, 3, 5});
  vec3 before = player->Position();
  Scene* scene = &player->GetScene();
  body->StartInteractiveCutscene(seat);
  Go(1, 1);
  EXPECT_LT(glm::distance(player->Find("Main Camera")->Position(), seat.Position()), 1e-4f);
  // Movement is blocked, but this doesn't count as a normal cutscene.
  EXPECT_TRUE(body->movementBlock && !body->inCutscene());
  // Imitates a menu that makes its own claim on the block and gives it back. The machine's claim
  // has to survive this.
  Common::Claim(body->movementBlock).Release();
  EXPECT_TRUE(body->movementBlock) << "closing a menu doesn't unblock the movement";
  body->EndCustomCutscene();
  EXPECT_EQ(player->Position(), before);
  EXPECT_EQ(&player->GetScene(), scene);
  Go(1, 1);
  EXPECT_GT(player->Position().z, before.z + 2);
}

TEST_F(Movement, ATrampolineThrowsThePlayerUp) {
  Resources::MountContent();
  auto& trampoline = CreateObject("trampoline").Add<CutsceneVoxelEvents>();
  trampoline.cutsceneAnimatorController = Load<Controller>("animations/trampoline");
  trampoline.duration = 1;
  vec3 before = player->Position();
  body->StartCutscene(trampoline.Owner(), trampoline);
  float highest = 0;
  // Nine steps of 0.1 seconds end just before the duration of 1 second, and the 0.2 seconds below
  // go beyond it. The forward key is held meanwhile, but the player must come back to where he
  // started.
  for (int i = 0; i < 9; ++i) {
    Go(0.1f, 1);
    highest = std::max(highest, player->Position().y);
  }
  EXPECT_TRUE(body->inCutscene());
  EXPECT_GT(highest, 1);
  Go(0.2f, 0);
  EXPECT_FALSE(body->inCutscene() || body->movementBlock);
  EXPECT_NEAR(glm::distance(player->Position(), before), 0, 0.05f);
}

// The least a vehicle needs in order to carry the player. When told to go, it destroys its own
// object.
struct Car : Component, DrivenVehicle {
  DESCRIBE(Car, Component)
  bool used = true;
  void BeginAt(vec3, float) override {}
  void StopUsing() override { used = false; }
  void OnVehicleDestroy() override { Destroy(&Owner()); }
};

TEST_F(Movement, AVehicleCarriesThePlayer) {
  auto& control = *player->Get<PlayerController>();
  Object& human = *player->Find("human");
  Scene& scene = player->GetScene();
  Pass(1);
  ASSERT_TRUE(human.ActiveSelf());
  Go(0.3f, 1);
  ASSERT_TRUE(player->Get<SoundSource>()->Enabled());
  Ref<Car> car = CreateObject("car").Add<Car>();
  car->Owner().Add<BoxCollider>().size = {2, 2, 4};
  // False switches the scripts for walking off and hands the player to the car. True, as used
  // below, sets him down again.
  control.EnablePlayerVehicleScripts(false, &car->Owner());
  // The car is moved after the player got in, so equal positions show that he follows it.
  car->Owner().SetPosition({5, 0.5f, 5});
  Go(1, 1);
  EXPECT_EQ(player->Position(), car->Owner().Position());
  EXPECT_TRUE(control.isInVehicle());
  EXPECT_EQ(body->mode(), Mode::MOUNTED_VEHICLE);
  EXPECT_EQ(Player::get()->Carrier(), &car->Owner());
  EXPECT_FALSE(human.ActiveSelf());
  EXPECT_FALSE(player->Get<SoundSource>()->Enabled()) << "no footsteps";
  // The place for getting out is known before the player leaves, and he must be put exactly there,
  // outside the car's collider.
  const vec3 saved = body->PlaceOnFoot().position;
  control.EnablePlayerVehicleScripts(true);
  EXPECT_EQ(body->mode(), Mode::WALKING);
  EXPECT_EQ(player->Position(), saved);
  EXPECT_FALSE(car->Owner().Get<Collider>()->Intersects(*player->Get<Collider>()));
  EXPECT_LT(glm::distance(player->Position(), car->Owner().Position()), 4);
  Go(1, 0);
  EXPECT_NEAR(player->Position().y, Standing, 0.02f) << "on the ground";
  EXPECT_TRUE(human.ActiveSelf());
  EXPECT_EQ(&player->GetScene(), &scene);

  control.EnablePlayerVehicleScripts(false, &car->Owner());
  // Resetting the world during a ride destroys the player, and the car must not go with him.
  control.OnWorldReset();
  EXPECT_FALSE(player);
  EXPECT_TRUE(car) << "the vehicle stays in its world";
}

/// Seats, vehicles, machines and mounts take hold of the player in every order, and let go in every
/// order.
TEST_F(Movement, ThePlayerIsSetDownAtAFreePositionWhenTheLastCarrierLetsGo) {
  Fill({-6, 3, -6}, {12, 3, 12}, 5);  // a roof, so that the player can't be moved up
  // A carrier under test. Seats and vehicles are held through the hold, while machines and mounts
  // are tracked by the body and leave it empty.
  struct Thing {
    Ref<Object> object;
    Carried::Hold hold;
  };
  enum Kind { Seat, Vehicle, Machine, Horse, Kinds };
  auto take = [&](int kind, Thing& thing) {
    thing.object = CreateObject(std::to_string(kind));
    Object& object = *thing.object;
    object.SetPosition(kind == Machine ? vec3(2, 1, 7) : vec3(3, 0.5f, 4));
    object.Add<BoxCollider>();
    if (kind == Seat) thing.hold = Carried::Take(object, {.place = {0, 0.4f, 0}, .sits = true});
    if (kind == Vehicle) thing.hold = Carried::Take(object, {.hidden = true, .takesAlong = true});
    if (kind == Machine) body->StartInteractiveCutscene(object);
    if (kind == Horse) body->Mount(object.Add<Mountable>());
  };
  auto leave = [&](int kind, Thing& thing) {
    if (kind == Machine) body->EndCustomCutscene();
    // The ride may already be over, because a carrier that came later has ended it.
    if (kind == Horse && body->currentlyMounted()) body->Unmount();
    thing.hold = {};
  };
  // PlaceToStand returns the position unchanged if the player fits there, so a different result
  // means that something is in the way.
  auto inTheWay = [&](vec3 place) { return PlaceToStand(place, *player) != place; };
  // Must start sorted, since next_permutation stops after the highest order. Only the first three
  // of the four kinds are used, so the 24 orders give each choice and sequence of three once. With
  // six ways of ending and two of letting go, that makes 288 runs.
  int order[Kinds] = {0, 1, 2, 3};
  do {
    for (const auto& ends :
         {std::array{0, 1, 2}, {0, 2, 1}, {1, 0, 2}, {1, 2, 0}, {2, 0, 1}, {2, 1, 0}})
      for (bool destroyed : {false, true}) {
        SCOPED_TRACE(Join(order[0], order[1], order[2], " ended ", ends[0], ends[1], ends[2],
                          destroyed ? " destroyed" : ""));
        player->SetPosition({0, Standing, 0});
        Thing things[3];
        for (int i = 0; i < 3; ++i) {
          take(order[i], things[i]);
          // Two frames of 0.02 seconds after each step, so that the change takes effect.
          Go(0.04f, 0, false, 50);
          // A vehicle drives off with the player, so the remembered place has to move along and be
          // checked again for free room.
          if (order[i] == Vehicle) things[i].object->SetPosition({6, 0.5f, 6});
          ASSERT_FALSE(inTheWay(body->PlaceOnFoot().position)) << "the saved position must be free";
        }
        for (int i : ends) {
          if (destroyed)
            DestroyNow(things[i].object);
          else
            leave(order[i], things[i]);
          Go(0.04f, 0, false, 50);
        }
        ASSERT_TRUE(player);
        ASSERT_FALSE(body->IsParked() || body->IsMounted() || body->movementBlock ||
                     motor->carried);
        ASSERT_FALSE(inTheWay(player->Position()));
        // The roof's lower side is at 2.5, so a player who was moved up through it would be above
        // this limit.
        ASSERT_LT(player->Position().y, 2);
        ASSERT_EQ(player->Parent(), nullptr);
        // When the carriers let go without being destroyed, they are still standing there and
        // would block places in the next run.
        for (Thing& thing : things)
          if (thing.object) DestroyNow(thing.object);
      }
  } while (std::next_permutation(order, order + Kinds));

  Thing car;
  take(Vehicle, car);
  // Now the player disappears first. The hold must notice this, and letting go of it afterwards
  // must not reach for the destroyed player.
  DestroyNow(player);  // as when the world is left meanwhile
  EXPECT_FALSE(car.hold);
  car.hold = {};
}

}  // namespace
