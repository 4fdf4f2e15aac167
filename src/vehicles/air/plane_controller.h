#pragma once

#include "vehicles/air/flying_vehicle.h"

/// A plane. Thrust lets it run and rise from the ground by itself; without thrust it glides, and
/// too slow it lowers its nose instead of falling. Above ground and water it floats like a car, so
/// that it runs over steps and lands softly.
class PlaneController : public FlyingVehicle {
 public:
  std::vector<HoverPoint> hoverPoints;  // at the corners, while it runs
  float hoverForce = 3000, hoverDamping = 300;
  float accelarate = 9;      // units a second², each second that thrust is held
  float maximalThrust = 7;   // units a second²
  float dumpValue = 0.985f;  // what is left of the thrust after a step without it
  float pitchSpeed = 32;     // degrees up or down at most
  float yawSpeed = 48;       // degrees a second
  float maxAngle = 38;       // degrees that it leans into a bend
  float liftFactor = 0.11f;  // part of its weight that the air carries, by its speed
  bool invertControls = false;
  bool canBeDestroyed = true;  // else the player may try again after a crash
  DESCRIBE(PlaneController, FlyingVehicle, hoverPoints, hoverForce, hoverDamping, accelarate,
           maximalThrust, dumpValue, pitchSpeed, yawSpeed, maxAngle, liftFactor, invertControls,
           canBeDestroyed)
  REQUIRED(hoverPoints)

  std::vector<GameplayActionButton> NeededButtons() const override {
    return {GameplayActionButton::THRUST_BUTTON};
  }
  void OnCreated() override;

 protected:
  void Fly(const Steering& wish) override;
  void OnDriver(bool sits) override;
  Quests::Way TravelsBy() const override { return Quests::Way::FLYING; }

 private:
  void Roll(const Steering& hands, float ahead);
  float Slope(const Steering& hands, float ahead, float lift) const;
  bool HillAhead(float aside) const;
  Steering Led(Steering hands) const;
  Steering UpAndDownByHisLook(Steering hands) const;
  void FloatsUp(const Steering& hands);
  bool BacksOff(const Steering& hands);
  void FeelBlows();
  void OfferToTryAgain();
  void Respawn();
  void GiveUp();

  float thrust_ = 0;
  float stuck_ = 0, backsOff_ = 0;  // seconds, so far and still to come
  engine::vec3 lastVelocity_{0};
};
