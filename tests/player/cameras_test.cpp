/*
 * Moves a player or a ship, steps the game frame by frame and measures where the cameras end up.
 * The tests on PlayerCamera build walls, pits or water around a player and read the distance
 * between camera and eyes; those on Cameras need no voxel world and cover the field of view and
 * the cameras that follow a vehicle. A change of the view or the blocks shows in the camera after
 * a frame has run, so each measurement follows a Frame or a Pass. Long passes let a zoom settle,
 * while checks after single frames look for jumps.
 */
#include "engine/bodies/body.h"
#include "engine/bodies/physics.h"
#include "engine/graphics/camera.h"
#include "engine/input/devices.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/cameras/camera_fov_animation.h"
#include "player/cameras/camera_nearby_ground_check.h"
#include "player/cameras/free_rotation_follow_camera.h"
#include "player/cameras/smooth_follow_2.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "tests/voxel/world.h"

namespace {
using namespace engine;

/// A player who stands on the ground and looks along z, with the third-person camera behind.
struct PlayerCamera : VoxelTest {
  PlayerCamera() {
    Enter({0, 0, 0});
    player.SetPosition({8, 0.25f, 8});
    // The ground's surface is at -0.5 and block centres are at whole numbers. The eyes are at 0.25
    // + 1 = 1.25, in the second layer of blocks above the ground, which fills 0.5 to 1.5.
    eyes.SetLocalPosition({0, 1, 0});
    player.Add<Player>();
    body.Add<PlayerGraphic>();
    rig = camera.Add<Camera3rdPerson>();
    // Lets the camera reach its full distance before a test starts to measure.
    Pass(2);
  }
  // The yaw turns the whole player and the pitch only the eyes. A positive pitch looks down and so
  // raises the camera behind the player.
  void Look(float yaw, float pitch) {
    player.SetAngles({0, yaw, 0});
    eyes.SetLocalAngles({pitch, 0, 0});
  }
  /// The camera's distance behind the eyes, along the view direction.
  float Distance() const { return -eyes.ToLocal(camera.Position()).z; }
  // The wall's near face is at z 6.5, which is 1.5 behind a player at z 8. Block 0 takes the wall
  // away again.
  void WallBehind(int block) {
    for (int x = 5; x < 12; ++x)
      for (int y = 0; y < 6; ++y) Put(x, y, 6, block);
    Frame();
  }

  // The order matters: each object is created with a parent that has to exist already.
  Object &player = CreateObject("player"), &eyes = CreateObject("eyes", &player),
         &camera = CreateObject("camera", &eyes), &body = CreateObject("human", &player);
  Ref<Camera3rdPerson> rig;
};

TEST_F(PlayerCamera, DoesntZoomOutWhileTerrainIsNearTheCamera) {
  auto& probe = CreateObject("ground check", &camera).Add<CameraNearbyGroundCheck>();
  probe.radius = 0.5f;
  // The probe was added after the rig had started, so the start is repeated with the probe in
  // place.
  rig->OnStart();
  WallBehind(5);
  Pass(1);
  const float near = Distance();
  // The step away from the wall gives the camera 0.2 more room. It must not use it, as the wall is
  // still within the probe's reach.
  player.SetPosition(player.Position() + vec3(0, 0, 0.2f));
  Pass(1);
  EXPECT_NEAR(Distance(), near, 0.02f);
  WallBehind(0);
  Pass(2);
  EXPECT_NEAR(Distance(), -rig->cameraPosition.z, 0.01f);
}

TEST_F(PlayerCamera, ZoomsInAtOnceBeforeAWallAndOutSmoothly) {
  float far = -rig->cameraPosition.z;
  EXPECT_NEAR(Distance(), far, 0.01f);
  WallBehind(5);
  Frame();
  EXPECT_LT(Distance(), 1.5f) << "the camera isn't behind the wall for a single frame";
  EXPECT_GT(Distance(), 1.2f) << "it stays as far away as the wall allows";
  WallBehind(0);
  Frame();
  EXPECT_LT(Distance(), 2) << "it doesn't jump back";
  Pass(2);
  EXPECT_NEAR(Distance(), far, 0.01f);
}

// The view swings by 120 degrees, 1.5 in each frame, so that the pillar passes between the camera
// and the player.
TEST_F(PlayerCamera, ZoomsInGraduallyWhenAPillarComesBetween) {
  for (int y = 0; y < 6; ++y) Put(8, y, 6, 5);
  Frame();
  Look(-60, 10);
  Pass(2);
  float before = Distance(), nearest = before;
  for (float yaw = -60; yaw < 60; yaw += 1.5f) {
    Look(yaw, 10);
    Frame();
    // The distance may shrink by less than 0.5 in a frame. The check of `nearest` at the end is
    // needed as well, since a camera that ignored the pillar would pass this one.
    EXPECT_GT(Distance(), before - 0.5f);
    before = Distance();
    nearest = std::min(nearest, before);
  }
  EXPECT_LT(nearest, 1.6f);
}

TEST_F(PlayerCamera, ShowsThePlayerBelowALowCeilingAndInAPit) {
  // The ceiling's underside is at 1.5, only 0.25 above the eyes, so the camera can't rise behind
  // the player.
  for (int x = 2; x < 14; ++x)
    for (int z = 2; z < 14; ++z) Put(x, 2, z, 5);
  Look(0, 12);
  Pass(2);
  EXPECT_GT(Distance(), 1.4f) << "the camera is beside the hips";
  EXPECT_TRUE(body.ActiveSelf());
  Look(0, 85);
  Pass(2);
  EXPECT_NEAR(camera.Position().y, eyes.Position().y, 0.1f)
      << "looking down, the camera is at the eyes' height";
  Look(0, 12);

  // Removes the ceiling and raises the ground by two layers except in the player's own column. The
  // pit's edge is then at 1.5, above the eyes at 1.25. A steep view passes over the edge, a flat
  // one would run into it.
  for (int x = 2; x < 14; ++x)
    for (int z = 2; z < 14; ++z) {
      Put(x, 2, z, 0);
      if (x != 8 || z != 8) Put(x, 0, z, 5), Put(x, 1, z, 5);
    }
  Look(0, 62);
  Pass(2);
  EXPECT_GT(Distance(), 1.4f) << "the camera is above the head";
  EXPECT_TRUE(body.ActiveSelf());
  Look(0, 12);
  Pass(2);
  EXPECT_LT(Distance(), 1) << "from behind, the edge of the pit would hide the player";
}

TEST_F(PlayerCamera, StaysAtTheEyesWhileThereIsNoRoomBehindThePlayer) {
  // Fills the eight columns around the player's own one, or clears them with block 0.
  auto wallsAround = [&](int block) {
    for (int x = 7; x < 10; ++x)
      for (int z = 7; z < 10; ++z)
        for (int y = 0; y < 4; ++y)
          if (x != 8 || z != 8) Put(x, y, z, block);
  };
  wallsAround(5);
  Pass(1);
  // Turns by 900 degrees in all while the pitch swings between about -80 and 80. The check in each
  // frame finds even a single one in which the camera leaves the eyes or the body appears.
  for (int turn = 0; turn < 300; ++turn) {
    Look(turn * 3.0f, std::sin(turn * 0.07f) * 80);
    Frame();
    ASSERT_LT(glm::distance(camera.Position(), eyes.Position()), 0.05f) << turn;
    ASSERT_FALSE(body.ActiveSelf()) << turn;
  }
  Look(0, 5);
  wallsAround(0);
  Pass(0.2);
  EXPECT_FALSE(body.ActiveSelf()) << "a short gap doesn't bring the camera back";
  Pass(2.5);
  EXPECT_TRUE(body.ActiveSelf());
  EXPECT_NEAR(Distance(), -rig->cameraPosition.z, 0.01f);
}

TEST_F(PlayerCamera, DoesntShowACreatureThatStandsRightBeforeIt) {
  Object& sheep = CreateObject("sheep");
  sheep.SetLayer(Layer::Mobs);
  sheep.Add<BoxCollider>().size = vec3(0.7f, 1.8f, 0.7f);
  auto& figure = CreateObject("figure", &sheep).Add<Figure>();
  for (auto [fromCamera, visible] : {std::pair{0.0f, false}, {1.0f, false}, {2.7f, true}}) {
    // The camera is about 3.4 from the eyes, so dividing by that turns a distance from the camera
    // into a share of the way. The creature is hidden at 0 and 1 and visible at 2.7, close to the
    // player.
    sheep.SetPosition(glm::mix(camera.Position(), eyes.Position(), fromCamera / 3.4f));
    Frame();
    EXPECT_EQ(figure.visible, visible) << fromCamera;
  }
}

TEST_F(PlayerCamera, StaysAboveTheWaterWhileTheEyesDo) {
  // The water lies behind the player with its surface at 0.5. Looking up by 30 degrees lowers the
  // camera: 3 units behind the eyes it would be at 1.25 - 1.5 = -0.25, below the surface.
  for (int x = 0; x < 16; ++x)
    for (int z = 0; z < 7; ++z) Put(x, 0, z, Dunmarl::Engine::usefulIDs.waterBlockID);
  Look(0, -30);
  for (int frame = 0; frame < 120; ++frame) {
    Frame();
    ASSERT_GT(camera.Position().y, 0.55f);
  }
  // Moving all the way to the eyes would also keep the camera dry, so it must stay away from them.
  EXPECT_GT(Distance(), 2);
}

TEST_F(PlayerCamera, ZoomsInWhenALowWallHidesThePlayer) {
  player.SetPosition({8, 0.25f, 7});
  // The wall's face is 0.5 behind the player. One block ends at 0.5, below the eyes; two end at
  // 1.5. Looking down by 20 degrees, the line back from the eyes is at about 1.43 there, so two
  // blocks still cut it.
  for (auto [height, pitch] : {std::pair{1, 5}, {2, 5}, {2, 20}, {3, 5}, {3, 30}}) {
    for (int x = 5; x < 12; ++x)
      for (int y = 0; y < 4; ++y) Put(x, y, 6, y < height ? 5 : 0);
    Look(0, static_cast<float>(pitch));
    Pass(2);
    if (height == 1)
      EXPECT_NEAR(Distance(), -rig->cameraPosition.z, 0.01f)
          << "the head is visible above the wall";
    else
      EXPECT_LT(Distance(), 1) << height << " blocks, looking down by " << pitch;
  }
}

TEST_F(PlayerCamera, DoesntZoomWhenThePlayerWalksPastALowWall) {
  for (int y = 0; y < 2; ++y) Put(8, y, 6, 5);
  player.SetPosition({5, 0.25f, 7});
  Look(0, 5);
  Pass(2);
  // The column is as high as the walls that make the camera zoom in above, but at 0.075 a frame it
  // hides the player for a short time only, and the distance must stay above 3.
  for (float x = 5; x < 11; x += 0.075f) {
    player.SetPosition({x, 0.25f, 7});
    Frame();
    EXPECT_GT(Distance(), 3) << x;
  }
}

TEST_F(PlayerCamera, LooksOverTheOtherShoulderWhenThePlayerPassesATrunk) {
  // The trunk's side is at x 8.5, 0.4 to the right of the player's path. The player fits past it,
  // but a camera displaced to that side would meet it.
  for (int y = 0; y < 6; ++y) Put(9, y, 7, 5);
  player.SetPosition({8.1f, 0.25f, 5});
  Look(0, 5);
  Pass(2);
  for (float z = 5; z < 14; z += 0.075f) {
    player.SetPosition({8.1f, 0.25f, z});
    const float before = Distance();
    Frame();
    EXPECT_GT(Distance(), before - 0.4f) << "it doesn't jump, at " << z;
    EXPECT_GT(Distance(), 1.4f) << "the player stays visible, at " << z;
  }
}

TEST_F(PlayerCamera, StaysBehindAPlayerWhoWalksAlongAWall) {
  for (int side : {-1, 1}) {
    for (int z = 0; z < 16; ++z)
      for (int y = 0; y < 4; ++y) Put(8 + side, y, z, 5);
    // The player is 0.12 off the middle towards the wall, 0.38 from its face. With a yaw of 10 the
    // camera swings to the left, towards one wall and away from the other, so both sides are
    // tried.
    player.SetPosition({8 + side * 0.12f, 0.25f, 8});
    for (float yaw : {0.0f, 10.0f}) {
      Look(yaw, 5);
      Pass(2);
      EXPECT_GT(Distance(), 1.4f) << side << " " << yaw;
    }
    for (int z = 0; z < 16; ++z)
      for (int y = 0; y < 4; ++y) Put(8 + side, y, z, 0);
  }
}

TEST_F(PlayerCamera, StaysInsideASmallRoom) {
  for (int x = 6; x <= 10; ++x)
    for (int z = 6; z <= 10; ++z)
      for (int y = 0; y < 3; ++y)
        if (x == 6 || x == 10 || z == 6 || z == 10 || y == 2) Put(x, y, z, 5);
  Frame();
  // The inner space between the faces of the walls, the ground and the ceiling.
  const Bounds room = Bounds::Between({6.5f, -0.5f, 6.5f}, {9.5f, 1.5f, 9.5f});
  for (float x : {7.0f, 8.3f, 9.1f})
    for (float jump : {0.0f, 0.48f})
      for (int turn = 0; turn < 60; ++turn) {
        // The jump puts the eyes at 0.25 + 0.48 + 1 = 1.73, above the ceiling's underside at 1.5.
        // The camera must stay in the room even then.
        player.SetPosition({x, 0.25f + jump, 7.1f});
        // The steps are large and uneven on purpose: the remainder keeps the pitch between -89 and
        // 88, so turn 14 gives 182 % 178 - 89 = -85. Each view gets one frame, which leaves the
        // camera no time to settle.
        Look(turn * 47.0f, turn * 13 % 178 - 89.0f);
        Frame();
        vec3 place = camera.Position();
        ASSERT_TRUE(room.Contains(place)) << Value<vec3>::Print(place);
        ASSERT_TRUE(Physics::Overlap(Physics::Sphere{place, 0.1f},
                                     {Layer::Mask(Layer::Terrain), Triggers::Ignored})
                        .empty())
            << "the near plane cuts into the wall at " << Value<vec3>::Print(place);
      }
}

TEST_F(PlayerCamera, TheKeyVSwitchesToFirstPersonAndTheChoiceIsRemembered) {
  auto pressV = [&] {
    Devices::Press(Key::V);
    Devices::Release(Key::V);
    Pass(1);
  };
  EXPECT_TRUE(body.ActiveSelf());
  // While the claim is held the camera is in first person, whatever the player has chosen.
  Common::Claim rider(rig->needsFirst);
  Frame();
  EXPECT_EQ(camera.Position(), eyes.Position());
  EXPECT_FALSE(body.ActiveSelf()) << "the body is hidden in first person";
  rider.Release();
  Pass(1);
  EXPECT_TRUE(body.ActiveSelf());

  pressV();
  EXPECT_TRUE(rig->setFirst());
  // During the ride the key changes a choice that lasts only until the claim is released; the one
  // made on foot is kept.
  rider = Common::Claim(rig->needsFirst);
  pressV();
  EXPECT_FALSE(rig->setFirst()) << "the key also works for a rider";
  rider.Release();
  EXPECT_TRUE(rig->setFirst()) << "the player's choice returns after the ride";
  // A new rig must start with the stored choice without any key press.
  auto& next = CreateObject("camera of the next world", &eyes).Add<Camera3rdPerson>();
  Frame();
  EXPECT_TRUE(next.setFirst());

  Clock::SetScale(0);
  pressV();
  EXPECT_TRUE(rig->setFirst()) << "the key has no effect in a menu";
}

struct Cameras : EngineTest {};

TEST_F(Cameras, RepeatedRecoilEndsAtTheOriginalFieldOfView) {
  auto& camera = CreateObject("camera").Add<Camera>();
  auto& kick = camera.Owner().Add<CameraFovAnimation>();
  camera.fieldOfView = 80;
  kick.StartAnimation(5, 0.25f);
  EXPECT_EQ(camera.fieldOfView, 85);
  Pass(0.1);
  EXPECT_LT(camera.fieldOfView, 85);
  // Starts again before the first kick has ended. The new one must begin from 80 and not from the
  // current value, or the field would exceed 85 and end too wide.
  kick.StartAnimation(5, 0.25f);
  EXPECT_EQ(camera.fieldOfView, 85);
  Pass(0.2);
  EXPECT_GT(camera.fieldOfView, 80);
  // 0.3 seconds after the second start its 0.25 are over, and the value must be exactly the
  // original one.
  Pass(0.1);
  EXPECT_EQ(camera.fieldOfView, 80);
}

TEST_F(Cameras, ChangesOfTheFieldOfViewAddUpAndEndIndependently) {
  auto& camera = CreateObject("camera").Add<Camera>();
  camera.fieldOfView = 70;
  Lens::Change run, dive;
  run.Widen(camera, 10);
  dive.Widen(camera, -5);
  // A second Widen replaces the first of the same change: 70 - 5 + 20 = 85. With the new base of
  // 80 it is 95, and ending `run` leaves 80 - 5 = 75.
  run.Widen(camera, 20);
  EXPECT_EQ(camera.fieldOfView, 85);
  Lens::Of(camera).SetBase(80);  // as the options do
  EXPECT_EQ(camera.fieldOfView, 95);
  run.End();
  EXPECT_EQ(camera.fieldOfView, 75);
  dive.End();
  EXPECT_EQ(camera.fieldOfView, 80);
  run.Widen(camera, 10);
  // `run` is still active here, so this also covers a change that outlives its camera.
  DestroyNow(&camera.Owner());
}

TEST_F(Cameras, FollowCamerasStayBehindATurningTarget) {
  Object &ship = CreateObject("ship"), &orbiting = CreateObject("a"), &chasing = CreateObject("b");
  FreeRotationFollowCamera::CameraConfig config;
  config.startYAngle = 0;
  config.xAngle = 30;
  FreeRotationFollowCamera orbit(config, ship, orbiting);
  chasing.Add<SmoothFollow2>().target = ship;
  auto near = [](vec3 a, vec3 b) { return glm::distance(a, b) < 0.02f; };
  // The camera is 5 from the ship, raised by 30 degrees: about 4.33 back and 2.5 up. After the
  // ship's turn by 90 degrees, behind it means along negative x.
  float back = 5 * std::cos(glm::radians(30.0f));
  EXPECT_TRUE(near(orbiting.Position(), {0, 2.5f, -back}))
      << "the camera begins at its destination";

  ship.SetAngles({0, 90, 0});
  for (int frame = 0; frame < 150; ++frame) {
    Frame();
    // This camera isn't a component of the object, so the loop doesn't update it and the test
    // must, after the frame has moved the ship.
    orbit.Update();
  }
  EXPECT_TRUE(near(orbiting.Position(), {-back, 2.5f, 0}));
  EXPECT_TRUE(near(chasing.Position(), {-3, 3, 0})) << Value<vec3>::Print(chasing.Position());
  EXPECT_TRUE(near(chasing.Forward(), Normalized({3, -3, 0})));
}

/// The player's own camera must do so, too, when a vehicle carries the player.
TEST_F(Cameras, FollowAPhysicsBodySmoothlyInEveryFrame) {
  // Without gravity the ship keeps its speed of 20 along z, so the right step is the same in each
  // frame.
  Physics::SetGravity({0, 0, 0});
  Object &ship = CreateObject("ship"), &orbiting = CreateObject("a"), &chasing = CreateObject("b"),
         &player = CreateObject("player", &ship), &eyes = CreateObject("eyes", &player),
         &camera = CreateObject("camera", &eyes);
  ship.Add<Body>().SetVelocity({0, 0, 20});
  FreeRotationFollowCamera orbit({}, ship, orbiting);
  chasing.Add<SmoothFollow2>().target = ship;
  camera.Add<Camera3rdPerson>();
  auto frame = [&] {
    Loop::Frame(1 / 120.0);
    orbit.Update();
  };
  // Five seconds let the smoothed cameras reach the ship's speed, after which their lag is
  // constant.
  for (int i = 0; i < 600; ++i) frame();
  for (int i = 0; i < 100; ++i) {
    vec3 before[] = {orbiting.Position(), chasing.Position(), camera.Position()};
    frame();
    vec3 after[] = {orbiting.Position(), chasing.Position(), camera.Position()};
    // At 120 frames a second each camera must advance by about 0.167. One that followed a body
    // moved in coarser physics steps would stand still in some frames and leap in others.
    for (int k = 0; k < 3; ++k)
      ASSERT_NEAR(after[k].z - before[k].z, 20 / 120.0, 1e-3) << "camera " << k;
  }
}

}  // namespace
