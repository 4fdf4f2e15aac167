// The fixture of tests that drive a vehicle over test terrain, with the player at the wheel.
#pragma once

#include "player/movement/player_movement.h"
#include "player/player.h"
#include "tests/voxel/world.h"
#include "vehicles/vehicle_controller.h"

/// Sets the player's steering input in each frame.
struct DrivingHands : engine::Component {
  DESCRIBE(DrivingHands, engine::Component)
  float forward = 0, sideways = 0;  // -1..1
  // Both inputs are written again in each frame, so what Go has set lasts until the next call of
  // Go.
  void OnFrame() override {
    auto& hands = Player::get()->Movement();
    hands.playerInputX = sideways, hands.playerInputY = forward;
  }
};

// The constructor creates the player with his steering component, and Start adds the vehicle and
// puts him at the wheel. Go, At and Speed use the vehicle, so Start has to come first.
struct DrivingTest : VoxelTest {
  static constexpr int Ground = 5, Water = 12;

  DrivingTest() {
    engine::Resources::MountContent();
    Dunmarl::Engine::usefulIDs.waterBlockID = Water;
    Enter({0, 0, 0});
    Pass(0.5);
    // The template is declared below but has an initializer, so it is ready before the
    // constructor's body runs.
    player = engine::Instantiate(*figure);
    hands = player->Add<DrivingHands>();
    Pass(0.1);
  }
  // Both corners belong to the box. If low is above high on an axis, nothing is filled. Block 0
  // clears cells.
  static void Fill(Dunmarl::Index low, Dunmarl::Index high, int block) {
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z)
        for (int x = low.x; x <= high.x; ++x) Put(x, y, z, block);
  }
  // The vehicle gets a second to settle before the test goes on. A failed ASSERT leaves this
  // function but not the test that called it.
  void Start(const char* path, engine::vec3 position) {
    engine::Object* object = engine::Instantiate(path);
    ASSERT_TRUE(object);
    vehicle = object->GetInChildren<VehicleController>();
    object->SetPosition(position);
    vehicle->VehicleActivate();
    Pass(1);
    ASSERT_EQ(VehicleController::Driven(), vehicle.Get());
  }
  // Time runs in frames of 0.02 seconds, so 0.1 seconds are five frames. The input stays set
  // afterwards.
  void Go(float seconds, float forward, float sideways = 0) {
    hands->forward = forward, hands->sideways = sideways;
    engine::Loop::Run(seconds, 0.02);
  }
  engine::vec3 At() const { return vehicle->Owner().Position(); }
  // The length of the whole velocity: it has no sign when reversing, and falling counts too.
  float Speed() const { return glm::length(vehicle->body().Velocity()); }

  std::shared_ptr<engine::Template> figure = engine::Template::FromText(
      "<object name='Player' layer='Ignore Raycast' position='0 0.3 -3'>"
      "  <Player/> <CapsuleMover radius='0.35' height='1.5' stepOffset='0.55'/> <CapsuleMotor/>"
      "  <Carried/> <PlayerMovement/> <PlayerController/>"
      "  <object name='Main Camera'> <object name='camera'/> </object>"
      "</object>",
      "player of the test");
  engine::Ref<engine::Object> player;
  engine::Ref<DrivingHands> hands;
  engine::Ref<VehicleController> vehicle;
};
