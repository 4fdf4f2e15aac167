#pragma once

#include "engine/core/object.h"

/// A role of the component that walks for the player.
class CharacterMotor {
 public:
  virtual ~CharacterMotor() = default;
  /// At most, forwards, backwards and sideways; units a second.
  virtual void SetMaxSpeed(float speed) = 0;
  /// Of the lowest jump, in units.
  virtual void SetBaseJumpHeight(float height) = 0;
};

/// Lets developers run and jump like giants: the key R switches it.
class MovementSwitch : public engine::Component {
 public:
  engine::Ref<CharacterMotor> motor;
  bool speedOn = false;
  DESCRIBE(MovementSwitch, engine::Component, motor, speedOn)
  REQUIRED(motor)
  void OnFrame() override;
};
