#pragma once

#include "engine/core/template.h"
#include "framework/audio/sound.h"
#include "vehicles/traffic/car_navigator.h"
#include "vehicles/vehicle_controller.h"

/// Somebody who drives a car along the streets, until the player takes it. Beside its
/// VehicleController, which rests meanwhile: such a car isn't pushed by forces, it is led.
///
/// He stops for everybody and everything in his way, hoots once, and finds another way if it takes
/// too long.
class CarMob : public engine::Component {
 public:
  float vehicleSpeed = 4.2f;  // units a second
  float sleepy = 0;           // seconds more that he waits before he turns round
  std::shared_ptr<engine::Sound> horn;
  DESCRIBE(CarMob, engine::Component, vehicleSpeed, sleepy, horn)

  /// Sits down in the car, which goes onto the lane near that cell of a street. `block` is what the
  /// player can make of the car. False if there is no way to drive: then nothing happened.
  bool Begin(Dunmarl::Index street, std::uint16_t block);
  const CarNavigator& way() const { return way_; }

  /// The player takes the wheel: the car is his from now on, and remembered with the world. Its
  /// driver stands beside it.
  void HijackCar();
  /// The player puts the car into his bag, or it breaks. The driver stands where it was.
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
  void ShowLife();
  void SetLed(bool led);
  void DestroyCar();
  void SummonHuman(engine::vec3 offset);

  CarNavigator way_;
  engine::Ref<VehicleController> car_;
  engine::Ref<engine::Object> driver_;
  engine::Ref<engine::Renderer> body_;
  engine::Ref<class Mob> creature_;  // in the way
  engine::vec3 size_{1};             // of the car
  float height_ = 0;                 // of its origin above the street
  std::uint16_t block_ = 0;
  float person_ = 0;  // who drives it
  Ahead ahead_ = Ahead::Free;
  float speed_ = 0, waited_ = 0, rolled_ = 0;
  bool hooted_ = false;
  double nextShoo_ = 0;  // the game time when a creature may be shooed again
  int steps_ = 0;
};
