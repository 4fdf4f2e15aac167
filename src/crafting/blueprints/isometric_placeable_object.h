#pragma once

#include "engine/core/object.h"

/// A thing that the player moves over the land until it stands where he wants it.
class IsometricPlaceableObject : public engine::Component {
 public:
  static constexpr float MAX_DISTANCE_FROM_PLAYER = 32, MOVE_SPEED = 10;  // cells; cells a second
  DESCRIBE(IsometricPlaceableObject, engine::Component)

  int craftableId = -1;  // what the player has one less of when it stands; -1 for none

  /// As the player wishes: 1 is full speed, y leads away from the camera. For once a frame.
  void Move(engine::vec2 input, const engine::Object& camera);
  int rotation() const { return rotation_; }

  virtual engine::Bounds GetBounds() const = 0;
  /// By a quarter.
  virtual void OnRotate() { rotation_ = (rotation_ + 1) % 4; }
  /// It stays there. False if it can't.
  virtual bool OnPlace() = 0;

  void OnCreated() override;

 protected:
  /// It came to another cell, or was turned.
  virtual void SnapToGround() = 0;
  /// Takes the one that was placed from the player.
  void Use() const;

 private:
  engine::vec3 position_{0}, initialPosition_{0};
  int rotation_ = 0;
};
