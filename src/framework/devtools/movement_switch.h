#pragma once

#include "engine/core/object.h"

/// The interface by which MovementSwitch changes how the player walks.
class CharacterMotor {
 public:
  virtual ~CharacterMotor() = default;
  /// Sets the top speed in all directions, in units a second.
  virtual void SetMaxSpeed(float speed) = 0;
  /// Sets the height of the lowest jump, in units.
  virtual void SetBaseJumpHeight(float height) = 0;
};

/// A cheat for developers: the key R toggles faster running and higher jumps.
class MovementSwitch : public engine::Component {
 public:
  engine::Ref<CharacterMotor> motor;
  bool speedOn = false;
  DESCRIBE(MovementSwitch, engine::Component, motor, speedOn)
  REQUIRED(motor)
  void OnFrame() override;
};
