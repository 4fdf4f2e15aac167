#pragma once

#include "engine/core/template.h"
#include "framework/audio/sound.h"
#include "vehicles/traffic/car_navigator.h"
#include "vehicles/vehicle_controller.h"

/// The AI driver of a traffic car, until the player takes the car. It goes on the same object as
/// the VehicleController, which it disables meanwhile: the body is kinematic.
///
/// The car stops for anything in its way, hoots once at people and animals, and turns round if it
/// has to wait too long.
class CarMob : public engine::Component {
 public:
  float vehicleSpeed = 4.2f;  // the cruising speed, in units a second
  /// Extra seconds that the car waits at an obstacle other than the player before turning round.
  float sleepy = 0;
  std::shared_ptr<engine::Sound> horn;
  DESCRIBE(CarMob, engine::Component, vehicleSpeed, sleepy, horn)

  /// Puts the car on the lane nearest to the cell `street` and starts driving. `block` is the block
  /// that the player gets for digging the car up. Returns false if there is no room to drive.
  bool Begin(Dunmarl::Index street, std::uint16_t block);
  const CarNavigator& navigator() const { return navigator_; }

  /// Turns the traffic car into the player's own, which is saved with the world. It spawns the
  /// former driver beside the car, and destroys this component.
  void HijackCar();
  /// Spawns the driver where the car stood, and destroys this component. Called when the car is dug
  /// up or wrecked.
  void OnCarPickup();

  void OnPhysicsStep() override;
  void OnFrame() override;

 private:
  enum class Ahead { Free, Player, Creature, Thing, Traffic, NoStreet };
  Ahead LookAhead();
  bool MayCross() const;
  void Wait(float seconds);
  void ShooAside(class Mob& creature);
  void Hoot();
  void UpdateNearEffects();
  void SetDriven(bool driven);
  void EndTraffic();
  void SummonHuman(engine::vec3 offset);

  CarNavigator navigator_;
  engine::Ref<VehicleController> car_;
  engine::Ref<engine::Object> driver_;
  engine::Ref<engine::Renderer> body_;
  engine::Ref<class Mob> creature_;  // the creature that blocks the way, or null
  engine::vec3 size_{1};             // the size of the car's collider
  float height_ = 0;                 // how high the car's origin is above the street
  std::uint16_t block_ = 0;
  float person_ = 0;  // a random number that picks the driver's look and the horn's pitch
  Ahead ahead_ = Ahead::Free;
  float speed_ = 0, waited_ = 0;  // units a second; seconds before an obstacle
  float rolled_ = 0;              // the distance driven, in units
  bool hooted_ = false;
  double nextShooTime_ = 0;  // the game time when a creature may be shooed again
  int steps_ = 0;
};
