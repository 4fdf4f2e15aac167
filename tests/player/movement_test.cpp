// How the player's body moves.
#include "mobs/mountable.h"
#include "player/movement/player_movement.h"
#include "tests/voxel/world.h"

namespace {
using namespace Dunmarl;
using namespace engine;
using Mode = PlayerMovement::Mode;

struct Movement : VoxelTest {
  Movement() {
    Engine::usefulIDs.waterBlockID = 12;
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Enter({0, 0, 0});
    Pass(1);
    auto figure = Template::FromText(
        "<object name='Player' layer='Ignore Raycast' position='0 0.3 0'>"
        "  <CapsuleMover radius='0.35' height='1.5' stepOffset='0.55'/> <WaitForWorldLoad/>"
        "  <CapsuleMotor/> <PlayerMovement/>"
        "  <object name='Main Camera'> <object name='camera'> <Camera/> </object> </object>"
        "</object>",
        "player of the test");
    player = Instantiate(*figure);
    body = player->Get<PlayerMovement>();
    Pass(0.2);
  }
  void Go(float seconds, float forward, bool jump = false) {
    body->playerInputY = forward;
    body->jumpPressed = jump;
    Loop::Run(seconds, 1 / 120.0);
  }
  Ref<Object> player;
  Ref<PlayerMovement> body;
};


  // exploration
struct Explore : Movement {
  void Print(const char* what, float seconds, float forward, bool jump = false, float every = 0.1f) {
    std::printf("-- %s\n", what);
    for (float t = 0; t < seconds; t += every) {
      Go(every, forward, jump);
      vec3 now = player->Position();
      std::printf("%.2f z %.2f y %.3f vy %.2f g%d u%d\n", t + every, now.z, now.y, player->Get<CapsuleMotor>()->velocity.y, body->IsGrounded(), body->Underwater());
    }
  }
};
TEST_F(Explore, Stairs) {
  body->SetMaxSpeed(4.5);
  for (int x = -2; x < 3; ++x) for (int z = 6; z < 14; ++z) for (int y = 0; y <= z - 6; ++y) Put(x, y, z, 5);
  Print("stairs", 5, 1);
}
TEST_F(Explore, Water) {
  body->SetMaxSpeed(4.5);
  Engine::TerrainGenerator->waterHeight = 0;
  for (int x = -3; x < 4; ++x) for (int z = 3; z < 12; ++z) for (int y = -7; y < 0; ++y) Put(x, y, z, 12);
  Print("walk in", 2.0, 1);
  Print("idle", 3, 0, false, 0.2);
  Print("rise", 3, 0, true);
  Print("swim to the shore holding jump", 3, 1, true);
}
TEST_F(Explore, HighShore) {
  body->SetMaxSpeed(4.5);
  for (int x = -3; x < 4; ++x) for (int z = 3; z < 12; ++z) for (int y = -7; y < 0; ++y) Put(x, y, z, 12);
  for (int x = -3; x < 4; ++x) for (int z = 12; z < 16; ++z) Put(x, 0, z, 5);
  Print("swim to the shore holding jump", 5, 1, true);
}
TEST_F(Explore, WOnly) {
  body->SetMaxSpeed(4.5);
  for (int x = -3; x < 4; ++x) for (int z = 3; z < 12; ++z) for (int y = -7; y < 0; ++y) Put(x, y, z, 12);
  for (int x = -3; x < 4; ++x) for (int z = 12; z < 16; ++z) Put(x, 0, z, 5);
  Print("swim to the shore without jump", 7, 1);
}
TEST_F(Explore, Stay) {
  for (int x = -3; x < 4; ++x) for (int z = 3; z < 12; ++z) for (int y = -7; y < 0; ++y) Put(x, y, z, 12);
  for (int x = -3; x < 4; ++x) for (int z = 12; z < 16; ++z) for (int y=0;y<3;++y)Put(x, y, z, 5);
  Print("swim against a wall", 7, 1);
}
TEST_F(Explore, OneStep) {
  body->SetMaxSpeed(4.5);
  for (int x = -3; x < 4; ++x) for (int z = 5; z < 12; ++z) Put(x, 0, z, 5);
  Print("one step", 2, 1, false, 0.04);
}
}  // namespace
