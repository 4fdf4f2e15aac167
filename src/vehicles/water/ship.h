#pragma once

#include "combat/weapons/tank_cannon.h"
#include "vehicles/water/boat.h"

/// A boat with cannons along its sides. Beaten, it sinks, and leaves its crew in the water.
class Ship : public Boat {
 public:
  std::string sinksWith = "effects/ship-sinks";
  DESCRIBE(Ship, Boat, sinksWith)

  void OnLeave(Leaving how) override;

 protected:
  void OnDriver(bool sits) override;
};

/// The Turrets below it, as one weapon: a press fires all that are loaded and can look where the
/// player does. Those of the other side stay silent, so a ship turns its side to whom it fights.
class ShipCannonGroup : public TankCannon {
 public:
  DESCRIBE(ShipCannonGroup, TankCannon)

  void OnPress() override;
  Supply supply() const override;
  engine::vec3 AimsAt() const override;

  void OnCreated() override;
  void OnFrame() override;

 private:
  /// They look at what the player sees.
  std::vector<Turret*> Bearing() const;
  engine::Routine Broadside(std::vector<engine::Ref<Turret>> loaded);

  std::vector<engine::Ref<Turret>> cannons_;
  engine::vec3 target_{0};
};
