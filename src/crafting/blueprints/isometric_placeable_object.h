#pragma once

#include "engine/core/object.h"

/// The base class of objects that the player moves over the terrain before placing them.
class IsometricPlaceableObject : public engine::Component {
 public:
  /// The farthest that the object can move from its start, in cells, and its speed in cells per
  /// second.
  static constexpr float MAX_DISTANCE_FROM_PLAYER = 32, MOVE_SPEED = 10;
  DESCRIBE(IsometricPlaceableObject, engine::Component)

  int craftableId = -1;  // the id of the item that placing this object consumes; -1 for none

  /// Moves the object; call it once a frame. An input of length 1 is full speed, and +y leads away
  /// from the camera.
  void Move(engine::vec2 input, const engine::Object& camera);
  int rotation() const { return rotation_; }

  virtual engine::Bounds GetBounds() const = 0;
  /// Rotates the object by 90 degrees.
  virtual void OnRotate() { rotation_ = (rotation_ + 1) % 4; }
  /// Places the object in the world at its current position. Returns false if that isn't possible.
  virtual bool OnPlace() = 0;

  void OnCreated() override;

 protected:
  /// Adjusts the object's height to the terrain below it.
  virtual void SnapToGround() = 0;
  /// Removes one of `craftableId` from the inventory.
  void Use() const;

 private:
  engine::vec3 position_{0}, initialPosition_{0};
  int rotation_ = 0;
};
